export interface ProviderBranding {
  /** Native packages with one of these provider names have this branding. */
  names: string[];
  logo: string;
  defaultLanguage: string;
  primaryColor: string;
  secondaryColor: string;
  textColor: string;
}

export const PROVIDER_BRANDING: ProviderBranding[] = [
  {
    names: ['pelvaro', 'pv'],
    logo: './assets/container/pelvaro/logo.svg',
    defaultLanguage: 'en',
    primaryColor: '#2E344C',
    secondaryColor: '#268A8A',
    textColor: '#C9C9C9',
  },
];
