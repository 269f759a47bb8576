/*
 * Shows how far the filling of a new site has come, and nothing while there is no phase. The phase
 * picks the icon and the text, and decides whether the user may reload or dismiss.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import type { AiFillPhase } from "./useAiFillStatus";

interface AiFillNoticeProps {
  phase: AiFillPhase | undefined;
  reload: () => void;
  dismiss: () => void;
}

const ICONS = { working: "intelligence", slow: "info", failed: "warning", skipped: "info" } as const;

/** Tells of Orin's filling of a new site. */
export function AiFillNotice({ phase, reload, dismiss }: AiFillNoticeProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "eventSite.aiFill" });
  if (!phase) return null;
  // Only the two final phases get a dismiss handler; while the work is running or slow, the notice
  // stays.
  const isOver = phase === "failed" || phase === "skipped";
  return (
    <Callout
      role="status"
      iconName={ICONS[phase]}
      onDismiss={isOver ? dismiss : undefined}
      className="tw:shrink-0 tw:rounded-none tw:border-x-0 tw:border-t-0"
    >
      <p>{t(phase)}</p>
      {phase === "slow" && (
        <Button variant="tertiary" size="xs" onClick={reload}>
          {t("reload")}
        </Button>
      )}
    </Callout>
  );
}
