export const SECOND = 1000;
export const MINUTE = 60 * SECOND;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

/**
 * The world's time: it runs like the machine's, and can be moved forward. It keeps no timers: whatever has become due
 * happens when the clock is moved and before a request is answered, which nobody can tell from its happening on time.
 */
export class Clock {
  readonly #jobs: { due: number; run: () => void }[] = [];
  #ahead = 0;
  #stoppedAt: number | undefined;
  /** A job sees the moment at which it was due. */
  #dueNow: number | undefined;

  now(): Date {
    return new Date(this.#dueNow ?? (this.#stoppedAt ?? Date.now()) + this.#ahead);
  }

  /** From now on time passes only when it is moved, so that a test can look at a state that lasts a few seconds. */
  stop(): void {
    this.#stoppedAt ??= Date.now();
  }

  /** There is no calling a job off: it looks first whether it is still wanted. */
  at(moment: Date, run: () => void): void {
    const due = Math.max(moment.getTime(), this.now().getTime());
    this.#jobs.splice(this.#jobs.findLastIndex((job) => job.due <= due) + 1, 0, { due, run });
  }

  after(ms: number, run: () => void): void {
    this.at(new Date(this.now().getTime() + ms), run);
  }

  advance(ms: number): void {
    this.#ahead += ms;
    this.catchUp();
  }

  moveTo(moment: Date): void {
    this.advance(moment.getTime() - this.now().getTime());
  }

  catchUp(): void {
    const now = this.now().getTime();
    for (let job; (job = this.#jobs[0]) && job.due <= now;) {
      this.#jobs.shift();
      this.#dueNow = job.due;
      try {
        job.run();
      } finally {
        this.#dueNow = undefined;
      }
    }
  }
}
