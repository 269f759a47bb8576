/*
 * Asks the server who is signed in, signs in and signs out, and reports each result to the store.
 * A check and a sign-in read the answer of "/auth" in the same way, so a missing second factor
 * counts as an answer and not as a failure. All three share one guard, which holds back new checks
 * during a sign-in or sign-out and tells whether a check is still current when its answer comes.
 * The late answer of an overtaken check changes neither the user nor the cookie.
 */
import { apiClient, type ClientAnswer } from "../api/api-client";
import { getCookie, removeCookie, SESSION_COOKIE } from "../api/cookies";
import { failureMessage, failureStatus, isNetworkFailure, isPassingFailure } from "../api/failures";
import { asksForSecondFactor, awaitsSecondFactor, namesSignedIn } from "../api/second-factor";
import { isOnline } from "../cache/useIsOnline";
import { createAsyncAction, type Phases } from "../store/async-action";
import { notifyErrors } from "../store/notices";
import type { AppDispatch } from "../store/store";
import type { SessionUser } from "./session-user";
import { announceSignOut, runSignOutSteps } from "./sign-out-steps";
import { SessionTransitionGuard, type SessionCheck } from "./transition-guard";

export const sessionTransitions = new SessionTransitionGuard();

/** The answer of "/auth": who is signed in, or that the second factor is still missing. */
export interface SessionAnswer {
  data: SessionUser | null;
  pendingTwoFactor?: boolean;
  noAppcues?: boolean;
  /** Offline: the user is the one that this device remembers for the session. */
  isRemembered?: boolean;
}

/** Reads an answer of "/auth", which may also refuse a session for its second factor alone. */
const readSession = (asked: Promise<ClientAnswer<SessionAnswer>>): Promise<SessionAnswer> =>
  asked.then(
    (answer) => (namesSignedIn(answer) ? answer.data : { data: null, pendingTwoFactor: asksForSecondFactor(answer) }),
    (refusal: unknown) => {
      // Other refusals are thrown on, since the callers decide what they mean for the cookie, the
      // user and the message.
      if (!awaitsSecondFactor(refusal)) throw refusal;
      return { data: null, pendingTwoFactor: true };
    },
  );

export interface SessionCheckOptions {
  /** The session cookie has just changed: an older check says nothing about it. */
  credentialChanged?: boolean;
  preserveUserOnFailure?: boolean;
  hideError?: boolean;
  noAppcues?: boolean;
}

/** Messages of a refused sign-in that the sign-in pages show beside their fields. */
const LOGIN_MESSAGES_SHOWN_BY_PAGE = new Set<string>(["Wrong email or password", "The code is wrong or has expired"]);

export const { FETCH_SESSION, FETCH_SESSION_START, FETCH_SESSION_SUCCESS, FETCH_SESSION_FAIL } = createAsyncAction(
  "FETCH_SESSION",
  (phases: Phases<SessionAnswer>, options: SessionCheckOptions = {}) =>
    (dispatch): Promise<SessionUser | undefined> | undefined => {
      const {
        credentialChanged = false,
        preserveUserOnFailure = false,
        hideError = false,
        ...successOptions
      } = options;
      // During a sign-in or sign-out the cookie is about to change, so the caller gets undefined
      // and the store stays as it is.
      if (sessionTransitions.isTransitionInProgress()) return undefined;
      // Without a cookie there is nothing to ask. `failed()` carries no failure here, which the
      // reducer takes as signed out, not as unreachable.
      if (!credentialChanged && !getCookie(SESSION_COOKIE)) {
        sessionTransitions.invalidate();
        dispatch(phases.failed());
        return undefined;
      }
      // Has to come before `joinRequest`, or this check would join one that was sent with the
      // former cookie.
      if (credentialChanged) sessionTransitions.invalidate();
      const policy = { preserveUserOnFailure, showError: !hideError, successOptions };
      // Joining hands over this caller's wishes as well. They still count, because `askForSession`
      // reads the policy after the answer has come.
      const joined = sessionTransitions.joinRequest(policy);
      if (joined?.promise) return joined.promise;
      const check = sessionTransitions.beginRequest(policy);
      const outcome = askForSession(dispatch, phases, check);
      sessionTransitions.attachPromise(check, outcome);
      return outcome;
    },
);

async function askForSession(
  dispatch: AppDispatch,
  phases: Phases<SessionAnswer>,
  check: SessionCheck,
): Promise<SessionUser | undefined> {
  dispatch(phases.start());
  try {
    const { signal } = check.controller;
    const answer = await readSession(apiClient.get("/auth", { signal, skipUnauthorizedRedirect: true }));
    // An abort can come too late to stop an answer, so the check is tested again after each wait.
    if (!sessionTransitions.isCurrent(check)) return undefined;
    dispatch(phases.success({ ...answer, ...check.policy.successOptions }));
    if (answer.data && !check.policy.successOptions.noAppcues) identifyForProductTours(answer.data);
    return answer.data ?? undefined;
  } catch (failure) {
    // A 503 is passing: the cookie stays, and the user too if the caller wants that. A 401 isn't:
    // the cookie goes and the reducer signs out.
    const isPassing = isPassingFailure(failure);
    const keepsUser = isPassing && check.policy.preserveUserOnFailure;
    const remembered = isPassing && !keepsUser && !isOnline() ? await rememberedUser() : undefined;
    // Reading the remembered user takes time as well, in which a sign-in may have overtaken this
    // check.
    if (!sessionTransitions.isCurrent(check)) return undefined;
    if (failureStatus(failure) === 401) removeCookie(SESSION_COOKIE);
    if (check.policy.showError) dispatch(notifyErrors({ details: failureMessage(failure) }));
    // Marked as remembered, the answer leaves `updateTime` null, as the server has confirmed
    // nothing.
    if (remembered) dispatch(phases.success({ data: remembered, isRemembered: true }));
    else if (!keepsUser) dispatch(phases.failed(failure));
    return remembered;
  } finally {
    sessionTransitions.completeRequest(check);
  }
}

/**
 * Loaded on demand, so offline the import itself may fail; that counts as nobody remembered.
 */
async function rememberedUser(): Promise<SessionUser | undefined> {
  const offline = await import("../cache/offline-session").catch(() => undefined);
  return offline?.readSessionUser();
}

function identifyForProductTours({ id, email, firstName, lastName }: SessionUser): void {
  const page: { Appcues?: { identify(id: string, traits: object): void } } & object = globalThis;
  page.Appcues?.identify(id, { email, firstName, lastName });
}

/** Reads the user again without disturbing the page. */
export const refreshUser = () => FETCH_SESSION({ hideError: true, noAppcues: true, preserveUserOnFailure: true });

export interface LoginValues {
  username: string;
  password?: string;
  verification_code?: string;
  newSignupFlow?: boolean;
  conversionPage?: string;
  landingPage?: string;
  referrer?: string;
  experimentSubject?: string;
  invitationToken?: string;
}

const optionalLoginFields = [
  "conversionPage",
  "landingPage",
  "referrer",
  "experimentSubject",
  "invitationToken",
] as const;

/**
 * Empty optional fields are left out. A code takes the place of the password, even when both are
 * given.
 */
function loginBody(values: LoginValues): Record<string, unknown> {
  const { username, password, verification_code, newSignupFlow = false } = values;
  const given = optionalLoginFields.filter((field) => values[field]).map((field) => [field, values[field]]);
  return {
    email: username,
    newSignupFlow,
    ...Object.fromEntries(given),
    ...(verification_code ? { verification_code } : { password }),
  };
}

export const { LOGIN, LOGIN_SUCCESS, LOGIN_FAIL } = createAsyncAction(
  "LOGIN",
  (phases: Phases<SessionAnswer>, { attributes }: { attributes: LoginValues }) =>
    async (dispatch): Promise<SessionAnswer> => {
      sessionTransitions.beginLogin();
      try {
        const answer = await readSession(
          apiClient.post("/auth", loginBody(attributes), { skipUnauthorizedRedirect: true }),
        );
        sessionTransitions.invalidate();
        // Finished before the dispatch, or a check started in response to the success would be
        // turned away.
        sessionTransitions.finishLogin();
        dispatch(phases.success(answer));
        return answer;
      } catch (failure) {
        sessionTransitions.finishLogin();
        const details = failureMessage(failure);
        // The sign-in pages also show network failures themselves, so neither kind gets a second
        // message here.
        const isShownByPage = LOGIN_MESSAGES_SHOWN_BY_PAGE.has(details) || isNetworkFailure(failure);
        if (!isShownByPage) dispatch(notifyErrors({ details }));
        dispatch(phases.failed(failure));
        // Unlike a check, a failed sign-in rejects, so that the calling form learns of it.
        throw failure;
      }
    },
);

interface LogoutOptions {
  serverSessionEnded?: boolean;
  /** Somebody else signs in here: what the user was typing in other tabs waits for them, as after an expired session. */
  isSwitch?: boolean;
}

/**
 * Kept private because its `finally` closes the transition that the exported `LOGOUT` opens.
 */
const logout = createAsyncAction(
  "LOGOUT",
  (phases: Phases<null>, { serverSessionEnded = false, isSwitch = false }: LogoutOptions = {}) =>
    async (dispatch, getState): Promise<unknown> => {
      // Both are read first: the steps below empty the user in the store and remove the cookie.
      const userId = getState().auth.realUser?.id ?? null;
      const session = getCookie(SESSION_COOKIE);
      sessionTransitions.invalidate();
      if (!isSwitch) announceSignOut();
      removeCookie(SESSION_COOKIE);
      dispatch(phases.success(null));
      // Not awaited yet, so the clean-up and the request run side by side; the `finally` waits for
      // it before checks may start again.
      const cleaned = runSignOutSteps(userId);
      try {
        if (serverSessionEnded) return null;
        // The cookie is already gone, so the session to end is named in a header.
        const headers = session ? { [SESSION_COOKIE]: session } : undefined;
        return (await apiClient.delete("/auth", { headers, skipUnauthorizedRedirect: true })).data;
      } catch (failure) {
        console.warn("The server could not be told of the sign-out.");
        // Returned, not thrown: in this browser the sign-out has already taken place.
        return failure;
      } finally {
        await cleaned;
        sessionTransitions.finishLogout();
      }
    },
);

export const { LOGOUT_SUCCESS } = logout;

/**
 * Dispatch the result at once, since the call alone already holds back checks until the run has
 * finished.
 */
export const LOGOUT = (options?: LogoutOptions) => {
  // From the call on, not from the run: a check that starts in between must not bring the user back.
  sessionTransitions.beginLogout();
  return logout.LOGOUT(options);
};
