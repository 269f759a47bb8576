/** A line at each mark of the day's axis. */
export const TimelineGrid = ({ tickCount }: { tickCount: number }) => (
  <div
    aria-hidden
    style={{ backgroundSize: `${100 / (tickCount - 1)}% 100%` }}
    className="tw:absolute tw:inset-0 tw:bg-[linear-gradient(to_right,var(--tw-color-line)_1px,transparent_1px)] tw:opacity-60"
  />
);

/** Where the day has got to, by the event's clock. */
export const NowLine = ({ leftPct }: { leftPct?: number }) =>
  leftPct === undefined ? null : (
    <div
      aria-hidden
      data-now-line
      style={{ left: `${leftPct}%` }}
      className="tw:pointer-events-none tw:absolute tw:inset-y-0 tw:z-[2] tw:w-0.5 tw:-translate-x-1/2 tw:bg-danger"
    />
  );
