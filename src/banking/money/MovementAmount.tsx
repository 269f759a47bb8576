import { cn } from "@/kit/cn";
import { formatBankingMoney, type Money } from "./amounts";

/** With its sign, and money in stands out. */
export const MovementAmount = ({ amount }: { amount: Money | null }) => (
  <span
    className={cn(
      "tw:font-medium tw:whitespace-nowrap tw:tabular-nums",
      amount && amount.amount > 0 ? "tw:text-positive" : "tw:text-ink",
    )}
  >
    {formatBankingMoney(amount, { signDisplay: "exceptZero" })}
  </span>
);
