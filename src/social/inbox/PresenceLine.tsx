/*
 * Sums up the viewers of a conversation in one line: one name, and a number for the rest. Those
 * who type take precedence over those who only look.
 */
import { useTranslation } from "react-i18next";
import { useClientName } from "@/kernel/client-name";
import { cn } from "@/kit/cn";
import type { PresenceViewer } from "./inbox";

interface PresenceLineProps {
  viewers?: readonly PresenceViewer[];
  /** The compact line is for a list, where nothing is announced. */
  variant?: "composer" | "compact";
}

/** Who else looks at a conversation; while somebody answers it, only they are named. */
export function PresenceLine({ viewers = [], variant = "composer" }: PresenceLineProps) {
  const { t } = useTranslation("socialInbox", { keyPrefix: "presence" });
  const clientName = useClientName();
  const typing = viewers.filter((viewer) => viewer.typing);
  // Of A and B typing and C looking, A is named, B is the one other, and C isn't counted.
  const [first, ...others] = typing.length ? typing : viewers;
  if (!first) return null;
  // An empty display name also falls through to the general wording.
  const name = first.displayName || (first.isSupportTeam ? t("supportTeam", { clientName }) : t("teammate"));
  const act = typing.length ? "replying" : "viewing";
  // An `output` element is a polite live region, so screen readers announce its changes; a `span`
  // stays silent.
  const Element = variant === "composer" ? "output" : "span";
  return (
    <Element className="tw:flex tw:items-center tw:gap-1.5 tw:text-xs tw:text-ink-soft">
      <span
        aria-hidden
        className={cn("tw:size-1.5 tw:shrink-0 tw:rounded-full", typing.length ? "tw:bg-positive" : "tw:bg-ink-faint")}
      />
      {others.length ? t(`${act}Others`, { name, count: others.length }) : t(act, { name })}
    </Element>
  );
}
