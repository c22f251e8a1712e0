/** Runs an action of the service as the sample company's main account, and answers its `returnData`. */
export type Act = <T = unknown>(path: string, body?: object) => T
