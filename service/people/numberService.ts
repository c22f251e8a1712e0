import { createHmac, timingSafeEqual } from 'node:crypto'
import { Refusal, refuseIf } from '../refusal.ts'

const sign = (words: string, key: string) => createHmac('sha256', key).update(words).digest('base64url')

/**
 * The phone behind a one-tap sign-in. The carrier's number service vouches for it with a token
 * "phone.expiry.signature", signed for one `openId` with the key that it shares with this service (NUMBER_SERVICE_KEY).
 * Without that key nobody can sign in this way.
 */
export function vouchedPhone(accessToken: string, openId: string): string {
  const key = process.env.NUMBER_SERVICE_KEY
  if (!key) throw new Refusal('一键登录未开通')
  const [phone = '', expiry = '', signature = ''] = accessToken.split('.')
  const given = Buffer.from(signature)
  const right = Buffer.from(sign(`${phone}.${expiry}.${openId}`, key))
  refuseIf(given.length !== right.length || !timingSafeEqual(given, right), '本机号码验证失败')
  refuseIf(!(Number(expiry) > Date.now()), '本机号码验证已过期')
  return phone
}
