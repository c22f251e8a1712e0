import { appendFileSync } from 'node:fs'
import { join } from 'node:path'
import { writing, type Actions } from '../action.ts'
import { spendSmsCode } from '../people/checkCodes.ts'
import { mobile } from '../people/register.ts'
import { now } from '../time.ts'

/**
 * Who wants to sell the app in his region writes to its maker. The local service keeps the letters in a file that only
 * the owner of the data folder can read, one a line.
 */
export const dealers: Actions = {
  'manage/BmDealer/SaveOrUpdate': writing.signedIn(call => {
    const { body, folder } = call
    const letter = [
      now(),
      body.required('name', '请填写姓名！', 50),
      body.required('area', '请填写地区！', 100),
      mobile(body, 'phone'),
      body.text('remark'),
    ]
    spendSmsCode(call, mobile(body, 'phone'), body.text('checkCode'))
    const file = join(folder, 'dealer-applications.txt')
    appendFileSync(file, `${letter.join('\t').replace(/[\r\n]+/g, ' ')}\n`, { mode: 0o600 })
    console.log(`新的代理申请已写入 ${file}`)
  }),
}
