export interface HtmlModuleSettings {
  module: number;
  html: string | null;
}
