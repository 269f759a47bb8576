import type { SignInOutcome, SignInPurpose } from "../oauth";

/** What every way of signing in without a password is given. */
export interface ProviderProps extends SignInPurpose {
  /** The platform has accepted the person; what this throws shows under the button. */
  onAccepted: (outcome: SignInOutcome) => Promise<unknown> | void;
}
