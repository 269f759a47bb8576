import { vi } from "vitest";

/** For `beforeEach`: a day that has just begun has no deliveries, meals or rehearsals behind it. */
export function atNoon() {
  vi.useFakeTimers({ toFake: ["Date"], shouldAdvanceTime: true, now: new Date().setUTCHours(12, 0, 0, 0) });
  return () => void vi.useRealTimers();
}
