export * from './dictionary';
export * from './keyed-message';
export * from './languages';
export * from './translate';
