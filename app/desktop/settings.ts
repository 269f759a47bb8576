/** What is decided when the shell is built: see `build.mjs`, which puts other values in. */
export interface ShellSettings {
  /** The development server that serves the pages; empty when they come packaged. */
  devServer: string;
  /** Hosts of the platform's API, with their port where it isn't the scheme's own. */
  apiHosts: string[];
  /** The web dashboard's origin, which requests of the packaged pages carry. */
  webOrigin: string;
  /** Settings that the packaged pages are served with, such as `API_BASE`. */
  pageConfig: Record<string, string>;
  /** Folder of the release feed; empty when the application never updates itself. */
  releaseFeed: string;
  /** Where crash reports go; empty when nothing is reported. */
  crashReportDsn: string;
  /** The line of the About panel that names the maker. */
  makerNotice: string;
  makerWebsite: string;
}

declare const __SHELL_SETTINGS__: Partial<ShellSettings>;

const defaults: ShellSettings = {
  devServer: "",
  apiHosts: ["api.kestrune.example"],
  webOrigin: "https://dashboard.kestrune.example",
  pageConfig: { API_BASE: "https://api.kestrune.example" },
  releaseFeed: "",
  crashReportDsn: "",
  makerNotice: "Kestrune",
  makerWebsite: "https://www.kestrune.example",
};

export const settings: ShellSettings = {
  ...defaults,
  ...(typeof __SHELL_SETTINGS__ === "undefined" ? {} : __SHELL_SETTINGS__),
};

/** A development run shows the pages of the development server and offers the inspector. */
export const isDev = settings.devServer !== "";

export const PRODUCT_NAME = "Kestrune Varivuvi";
