type CatalogueFiles = { keys(): string[]; (file: string): unknown };

declare const require: { context(folder: string, deep: boolean, files: RegExp): CatalogueFiles };

/**
 * The bundler needs each folder spelled out. A file is evaluated when it is first asked for, so a phone
 * that speaks German never reads the other languages, and a lookup still never waits.
 */
export const catalogueFiles = {
  bg: () => require.context('./catalogues/bg', false, /\.json$/),
  cs: () => require.context('./catalogues/cs', false, /\.json$/),
  da: () => require.context('./catalogues/da', false, /\.json$/),
  de: () => require.context('./catalogues/de', false, /\.json$/),
  el: () => require.context('./catalogues/el', false, /\.json$/),
  es: () => require.context('./catalogues/es', false, /\.json$/),
  et: () => require.context('./catalogues/et', false, /\.json$/),
  fi: () => require.context('./catalogues/fi', false, /\.json$/),
  fr: () => require.context('./catalogues/fr', false, /\.json$/),
  ga: () => require.context('./catalogues/ga', false, /\.json$/),
  hr: () => require.context('./catalogues/hr', false, /\.json$/),
  hu: () => require.context('./catalogues/hu', false, /\.json$/),
  it: () => require.context('./catalogues/it', false, /\.json$/),
  lt: () => require.context('./catalogues/lt', false, /\.json$/),
  lv: () => require.context('./catalogues/lv', false, /\.json$/),
  mt: () => require.context('./catalogues/mt', false, /\.json$/),
  nl: () => require.context('./catalogues/nl', false, /\.json$/),
  pl: () => require.context('./catalogues/pl', false, /\.json$/),
  pt: () => require.context('./catalogues/pt', false, /\.json$/),
  ro: () => require.context('./catalogues/ro', false, /\.json$/),
  sk: () => require.context('./catalogues/sk', false, /\.json$/),
  sl: () => require.context('./catalogues/sl', false, /\.json$/),
  sv: () => require.context('./catalogues/sv', false, /\.json$/),
};
