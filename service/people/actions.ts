/*
 * Gathers the action tables of the neighbouring modules into one list, each table staying an
 * element of its own.
 */
import type { Actions } from '../action.ts'
import { branches } from './branches.ts'
import { invites } from './invites.ts'
import { register } from './register.ts'
import { roles } from './roles.ts'
import { signIn } from './signIn.ts'
import { users } from './users.ts'

export const peopleActions: Actions[] = [branches, invites, register, roles, signIn, users]
