/** The moment at which all tests begin: an ordinary Wednesday at noon. `TODAY=2027-03-28T00:30 npm test` takes another. */
const today = process.env.TODAY ?? "2027-01-20T12:00";

/** Runs in a test's process and in its pages, so it uses nothing from outside. Time goes on from there. */
export function moveClock(ms: number): void {
  const { now } = Date;
  Date.now = () => now() + ms;
  globalThis.Date = new Proxy(Date, {
    construct: (target, values, made) => Reflect.construct(target, values.length ? values : [target.now()], made),
  });
  Date.prototype.constructor = Date;
}

/** How far this process's clock is ahead of the machine's. */
export const clockAhead = (): number => Math.round(Date.now() - performance.timeOrigin - performance.now());

/** For a process that runs tests: it moves the clock before anything can keep the old one. */
export function startToday(): string[] {
  const moment = new Date(today).getTime();
  if (!moment) throw new Error(`TODAY=${today} is no moment like 2027-03-28T00:30`);
  return ["--import", `data:text/javascript,${encodeURIComponent(`(${moveClock})(${moment} - Date.now())`)}`];
}
