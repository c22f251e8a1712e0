export * from './people'
export * from './records'
export * from './warehouses'
