import { Gift } from "lucide-react";
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { afterPaint } from "@/kit/browser/after-paint";
import { asyncComponent } from "../../async-component";
import { useAppSelector } from "../../store/store";
import { useFrameNavigation } from "../navigation/navigation";
import { SidebarButton } from "../sidebar/SidebarButton";
import { listReleases, type ReleaseOptions, type ReleaseOutline } from "./releases";
import { readMark, useWhatsNewUnread } from "./useWhatsNewUnread";

const COUNT_CAP = 9;

const WhatsNewPanel = asyncComponent(async () => (await import("./WhatsNewPanel")).WhatsNewPanel);

function useReleaseOptions(): ReleaseOptions {
  const includeUpcoming = useAppSelector(({ auth }) => auth.user?.whatsNewEarlyAccess === "confirmed");
  const isPartnerDomain = useAppSelector(({ shared }) => shared.isVlDomain || shared.isQhDomain);
  const audiences = useFrameNavigation().whatsNewAudiences;
  const [today] = useState(() => new Date().toISOString().slice(0, 10));
  return { includeUpcoming, isPartnerDomain, audiences, today };
}

/** Of hundreds of notes, so that no page waits for them: none until they have come, and on a first visit none at all. */
function useReleaseOutlines(): Record<string, ReleaseOutline> {
  const [outlines, setOutlines] = useState<Record<string, ReleaseOutline>>({});
  const [isFirstVisit] = useState(() => readMark() === null);
  useEffect(() => {
    if (isFirstVisit) return undefined;
    return afterPaint(() => {
      import("./outlines").then(
        (loaded) => setOutlines(loaded.outlines),
        () => {},
      );
    });
  }, [isFirstVisit]);
  return outlines;
}

export function WhatsNewSidebarButton({ collapsed = false }: { collapsed?: boolean }) {
  const { t } = useTranslation("whatsNew");
  const options = useReleaseOptions();
  const { unreadCount, unreadIds, markAllSeen } = useWhatsNewUnread(listReleases(useReleaseOutlines(), options), options.today);
  const emailToConfirm = useAppSelector(({ auth }) => (auth.user?.whatsNewEarlyAccess === "unconfirmed" ? auth.user.email : undefined));
  const [isOpen, setIsOpen] = useState(false);
  // What was new when the panel last opened; none before its first opening.
  const [highlightedIds, setHighlightedIds] = useState<Set<string>>();

  function open() {
    setHighlightedIds(unreadIds);
    markAllSeen();
    setIsOpen(true);
  }

  const label = t("title");
  const icon = (
    <span className="tw:relative tw:shrink-0">
      <Gift aria-hidden size={18} strokeWidth={1.75} />
      {unreadCount > 0 && (
        <span className="tw:absolute tw:-top-2 tw:-right-2 tw:min-w-4 tw:rounded-full tw:bg-accent tw:px-0.75 tw:text-center tw:text-[10px]/4 tw:font-semibold tw:text-on-accent tw:ring-2 tw:ring-surface">
          {unreadCount > COUNT_CAP ? `${COUNT_CAP}+` : unreadCount}
        </span>
      )}
    </span>
  );
  return (
    <>
      <SidebarButton icon={icon} label={label} collapsed={collapsed} aria-label={unreadCount ? `${label}, ${t("unreadCount", { count: unreadCount })}` : label} onClick={open} />
      {highlightedIds && <WhatsNewPanel isOpen={isOpen} onClose={() => setIsOpen(false)} options={options} highlightedIds={highlightedIds} earlyAccessConfirmationEmail={emailToConfirm} />}
    </>
  );
}
