// Records that cross the bridges between the pages and the shell; an assistant run's are in assistant/run-records.ts.

export interface TabState {
  tabs: { id: string; title: string; url: string }[];
  activeTabId: string | null;
}

export interface NavState {
  canGoBack: boolean;
  canGoForward: boolean;
  pathname: string;
}

/** Asks whether a page may go with the input that it holds, in the page's language. */
export interface LeaveQuestion {
  title: string;
  message: string;
  leave: string;
  stay: string;
}

/** What the API needs to finish a sign-in that began outside the application. */
export interface CodeSignIn {
  code: string;
  code_verifier: string;
  redirect_uri: string;
}

export interface AppleSignIn {
  idToken: string;
  /** The nonce as the page gave it; Apple saw only its digest. */
  nonce: string;
  firstName: string;
  lastName: string;
}

export interface PasskeyHandoffStart {
  handoff_id: string;
  code_challenge: string;
  redirect_uri: string;
  state: string;
}
