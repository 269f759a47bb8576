type Counts = { visitors: number; orders: number };

/** With fewer buyers than this on a side, the test below says nothing. */
const FEWEST_ORDERS = 10;
/** Two-sided, at 95 % confidence. */
const CRITICAL_Z = 1.96;

/** In percent points. */
export const conversionOf = ({ visitors, orders }: Counts): number | null =>
  visitors ? (orders / visitors) * 100 : null;

/** A treatment against the control: its lift in percent, and what a two-proportion z-test makes of it. */
export function compare(control: Counts, treatment: Counts) {
  const [base, rate] = [conversionOf(control), conversionOf(treatment)];
  const lift = base && rate !== null ? (rate / base - 1) * 100 : null;
  if (!base || !rate || Math.min(control.orders, treatment.orders) < FEWEST_ORDERS)
    return { lift, verdict: "tooEarly" as const };
  const pooled = (control.orders + treatment.orders) / (control.visitors + treatment.visitors);
  const z = (rate - base) / 100 / Math.sqrt(pooled * (1 - pooled) * (1 / control.visitors + 1 / treatment.visitors));
  return { lift, verdict: z >= CRITICAL_Z ? "better" : z <= -CRITICAL_Z ? "worse" : "unclear" } as const;
}
