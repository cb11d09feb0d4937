export * from './decimal-mark';
export * from './dictionary';
export * from './keyed-message';
export * from './languages';
export * from './translate';
