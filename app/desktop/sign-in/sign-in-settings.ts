import { settings } from "../settings";

export interface SignInSettings {
  googleAuthorisationUrl: string;
  googleClientId: string;
  googleScopes: string[];
  /** Domains whose every host may take a passkey. */
  passkeyDomains: string[];
  /** Domains whose hosts below them may, but not the domain itself. */
  passkeyParentDomains: string[];
  /** Hosts of the hosted dashboard; each has numbered previews beside it ("name-7.domain"). */
  dashboardHosts: string[];
}

declare const __SIGN_IN_SETTINGS__: Partial<SignInSettings>;

const defaults: SignInSettings = {
  googleAuthorisationUrl: "https://accounts.google.com/o/oauth2/v2/auth",
  googleClientId: "",
  googleScopes: ["openid", "email", "profile"],
  passkeyDomains: ["kestrune.example"],
  passkeyParentDomains: [],
  dashboardHosts: [new URL(settings.webOrigin).host],
};

export const signInSettings: SignInSettings = {
  ...defaults,
  ...(typeof __SIGN_IN_SETTINGS__ === "undefined" ? {} : __SIGN_IN_SETTINGS__),
};

/** The dashboard's pages that hand a sign-in back to the application. */
export const HANDOFF_PATHS = ["/desktop-sign-in/passkey", "/desktop-sign-in/apple"];
export const ENROLMENT_PATH = "/passkeys/add";

export const GOOGLE_LIMIT = 5 * 60_000;
export const PASSKEY_LIMIT = 5 * 60_000;
