/** The shell's timers in a test: they run in real time, and the test can move them on. Pages keep their own. */
export class TestClock {
  readonly #waiting = new Map<NodeJS.Timeout, { due: number; every?: number; run: () => void }>();

  #add(run: () => void, delay: number, every?: number): NodeJS.Timeout {
    const timer = every ? setInterval(run, every) : setTimeout(() => (this.#clear(timer), run()), delay);
    this.#waiting.set(timer, { due: Date.now() + delay, every, run });
    return timer;
  }

  #clear = (timer: NodeJS.Timeout): void => {
    clearTimeout(timer);
    this.#waiting.delete(timer);
  };

  readonly timers = {
    setTimeout: (run: (...args: unknown[]) => void, delay = 0, ...args: unknown[]) =>
      this.#add(() => run(...args), delay),
    setInterval: (run: () => void, every: number) => this.#add(run, every, every),
    clearTimeout: this.#clear,
    clearInterval: this.#clear,
  };

  /** Runs, once each, the timers that would have come due within this time. */
  advance(milliseconds: number): void {
    for (const [timer, waiting] of Array.from(this.#waiting)) {
      waiting.due -= milliseconds;
      if (waiting.due > Date.now() || !this.#waiting.has(timer)) continue;
      if (waiting.every) waiting.due = Date.now() + waiting.every;
      else this.#clear(timer);
      waiting.run();
    }
  }

  stop(): void {
    for (const timer of this.#waiting.keys()) this.#clear(timer);
  }
}
