export interface IframeModuleSettings {
  module: number;
  iframe_url?: string | null;
}
