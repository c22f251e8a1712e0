-- A form and each of its tries have one name, in the books as in what is sent.
ALTER TABLE Doc RENAME COLUMN sentHash TO tryId;
ALTER TABLE Doc RENAME COLUMN sentBy TO formId;
ALTER TABLE NewRecord RENAME COLUMN newId TO formId;
ALTER TABLE Session RENAME COLUMN doneHash TO tryId;
ALTER TABLE Session DROP COLUMN doneTime;

-- Changes are counted from here on, no longer named.
DROP TABLE Migration;
