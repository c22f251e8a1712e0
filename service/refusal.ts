/** A "no" that the user may read: answered in the envelope, with nothing stored. */
export class Refusal extends Error {
  readonly state: string
  /** Which field of the form is at fault, where it is one. */
  readonly field?: string
  constructor(message: string, state = '', field?: string) {
    super(message)
    this.state = state
    this.field = field
  }
}

/** The "no" to a wrong password or code: what was written until then is kept, so that the guess counts. */
export class WrongGuess extends Refusal {}

/** The "no" to what has moved goods or money and cannot be written anew; the app leads to it. */
export class AlreadySaved extends Refusal {
  readonly id: string
  constructor(id: string) {
    super('此单已经保存过，之后的修改没有保存')
    this.id = id
  }
}

/** A "no" until the user has decided something: the app asks him, and sends the same again with his answer. */
export class Question extends Refusal {
  readonly asks: object
  constructor(message: string, asks: object) {
    super(message)
    this.asks = asks
  }
}

/** The one state code that the app interprets: the session is gone and the user signs in again. */
export const sessionGone = (why = '登录已失效，请重新登录') => new Refusal(why, '003')

export function refuseIf(wrong: unknown, message: string): void {
  if (wrong) throw new Refusal(message)
}

/** For a record that a body names: what is not there, or not this company's, is refused alike. */
export function orRefuse<T>(record: T, message = '记录不存在或已删除'): NonNullable<T> {
  if (record == null) throw new Refusal(message)
  return record
}
