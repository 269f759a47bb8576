/*
 * Turns facts into a bulleted list, leaving out those for which no label comes back. With no label
 * left it renders nothing, so that no empty list stands on the page.
 */
import { cn } from "@/kit/cn";
import { useFactLabel, type ApprovalFact } from "./approval-facts";

/** What helps to decide on a request, a line each. */
export function ApprovalFacts({ facts }: { facts: readonly ApprovalFact[] }) {
  const factLabel = useFactLabel();
  const known = facts.flatMap((fact) => ({ ...fact, label: factLabel(fact) })).filter(({ label }) => label);
  if (!known.length) return null;
  return (
    <ul className="tw:list-disc tw:pl-5">
      {known.map(({ key, tone, label }) => (
        <li key={key} className={cn(tone === "warning" && "tw:text-caution")}>
          {label}
        </li>
      ))}
    </ul>
  );
}
