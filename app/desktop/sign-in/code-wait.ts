/** A sign-in that waits for its code: it ends once, with the code, with nothing (the user left), or with a failure. */
export class CodeWait {
  readonly code: Promise<string | null>;
  private settle!: { with: (code: string | null) => void; fail: (failure: Error) => void };
  private readonly timer: NodeJS.Timeout;

  constructor(limit: number, lateMessage: string) {
    this.code = new Promise((resolve, reject) => {
      this.settle = { with: resolve, fail: reject };
    });
    // It may fail before anybody listens; whoever asks for the code still learns of it.
    this.code.catch(() => undefined);
    this.timer = setTimeout(() => this.fail(new Error(lateMessage)), limit);
  }

  finish(code: string): void {
    clearTimeout(this.timer);
    this.settle.with(code);
  }

  fail(failure: Error): void {
    clearTimeout(this.timer);
    this.settle.fail(failure);
  }

  /** Ends the wait from outside: as a failure when there is one, else as cancelled by the user. */
  dismiss(failure?: Error): void {
    if (failure) return this.fail(failure);
    clearTimeout(this.timer);
    this.settle.with(null);
  }
}
