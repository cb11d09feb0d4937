export * from './business';
export * from './catalogue';
export * from './currencies';
export * from './customer';
export * from './heartbeat';
export * from './job';
export * from './sales';
export * from './subcontractor';
