/** What a language's folder gives: the names of its files, and each of them by its name. */
interface Catalogue {
  default: { keys(): string[]; (file: string): unknown };
}

/**
 * A browser fetches a language's texts when they are first needed; on a phone they lie in the bundle, unread
 * until then. The bundler needs each folder spelled out.
 */
export const catalogueFiles = {
  bg: (): Promise<Catalogue> => import('./catalogues/bg'),
  cs: (): Promise<Catalogue> => import('./catalogues/cs'),
  da: (): Promise<Catalogue> => import('./catalogues/da'),
  de: (): Promise<Catalogue> => import('./catalogues/de'),
  el: (): Promise<Catalogue> => import('./catalogues/el'),
  es: (): Promise<Catalogue> => import('./catalogues/es'),
  et: (): Promise<Catalogue> => import('./catalogues/et'),
  fi: (): Promise<Catalogue> => import('./catalogues/fi'),
  fr: (): Promise<Catalogue> => import('./catalogues/fr'),
  ga: (): Promise<Catalogue> => import('./catalogues/ga'),
  hr: (): Promise<Catalogue> => import('./catalogues/hr'),
  hu: (): Promise<Catalogue> => import('./catalogues/hu'),
  it: (): Promise<Catalogue> => import('./catalogues/it'),
  lt: (): Promise<Catalogue> => import('./catalogues/lt'),
  lv: (): Promise<Catalogue> => import('./catalogues/lv'),
  mt: (): Promise<Catalogue> => import('./catalogues/mt'),
  nl: (): Promise<Catalogue> => import('./catalogues/nl'),
  pl: (): Promise<Catalogue> => import('./catalogues/pl'),
  pt: (): Promise<Catalogue> => import('./catalogues/pt'),
  ro: (): Promise<Catalogue> => import('./catalogues/ro'),
  sk: (): Promise<Catalogue> => import('./catalogues/sk'),
  sl: (): Promise<Catalogue> => import('./catalogues/sl'),
  sv: (): Promise<Catalogue> => import('./catalogues/sv'),
};
