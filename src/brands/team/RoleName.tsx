import { cn } from "@/kit/cn";

const DOTS: Record<string, string | undefined> = {
  owner: "tw:bg-accent-strong",
  admin: "tw:bg-accent",
  producer: "tw:bg-accent",
  stats: "tw:bg-positive",
  limited_stats: "tw:bg-positive",
  promoter: "tw:bg-caution",
  curator: "tw:bg-caution",
};

/** A role's label behind a dot, whose colour tells those who run things from those who read or promote. */
export const RoleName = ({ value, label }: { value: string; label: string }) =>
  value && (
    <span className="tw:inline-flex tw:items-center tw:gap-2">
      <span className={cn("tw:size-2 tw:shrink-0 tw:rounded-full", DOTS[value] ?? "tw:bg-ink-faint")} />
      {label}
    </span>
  );
