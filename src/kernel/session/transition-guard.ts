import type { SessionUser } from "./session-user";

export interface SessionPolicy {
  /** Keep the signed-in user when the check fails for a passing reason. */
  preserveUserOnFailure: boolean;
  showError: boolean;
  /** Members added to the success payload. */
  successOptions: Record<string, unknown>;
}

export interface SessionCheck {
  controller: AbortController;
  policy: SessionPolicy;
  promise: Promise<SessionUser | undefined> | null;
  sequence: number;
}

/** Keeps session checks from racing each other, sign-in and sign-out. */
export class SessionTransitionGuard {
  sequence = 0;
  activeRequest: SessionCheck | null = null;
  loginInProgress = false;
  logoutInProgress = false;

  isTransitionInProgress(): boolean {
    return this.loginInProgress || this.logoutInProgress;
  }
  beginLogin(): void {
    this.loginInProgress = true;
    this.invalidate();
  }
  finishLogin(): void {
    this.loginInProgress = false;
  }
  beginLogout(): void {
    this.logoutInProgress = true;
    this.invalidate();
  }
  finishLogout(): void {
    this.logoutInProgress = false;
  }
  /** Ends the check in flight and makes its answer, should it still come, a stale one. */
  invalidate(): void {
    this.sequence += 1;
    this.cancelActiveRequest();
  }
  cancelActiveRequest(): void {
    this.activeRequest?.controller.abort();
    this.activeRequest = null;
  }
  /** Joins the check in flight, which then follows the wishes of both callers. */
  joinRequest(policy: SessionPolicy): SessionCheck | undefined {
    const active = this.activeRequest;
    if (!active?.promise) return undefined;
    active.policy.preserveUserOnFailure ||= policy.preserveUserOnFailure;
    active.policy.showError ||= policy.showError;
    Object.assign(active.policy.successOptions, policy.successOptions);
    return active;
  }
  beginRequest(policy: SessionPolicy): SessionCheck {
    this.sequence += 1;
    this.activeRequest = {
      controller: new AbortController(),
      policy: { ...policy, successOptions: { ...policy.successOptions } },
      promise: null,
      sequence: this.sequence,
    };
    return this.activeRequest;
  }
  attachPromise(check: SessionCheck, promise: Promise<SessionUser | undefined>): void {
    if (this.activeRequest === check) check.promise = promise;
  }
  isCurrent(check: SessionCheck): boolean {
    return check.sequence === this.sequence;
  }
  completeRequest(check: SessionCheck): void {
    if (this.activeRequest === check) this.activeRequest = null;
  }
}
