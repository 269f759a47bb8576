import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { StatusBanner, type StatusBannerProps } from "@/kit/status/StatusBanner";
import type { DeskOfflineQueue } from "../transport/useDeskOfflineQueue";
import type { DeskVerdict } from "./verdict";

export interface DeskOutcome extends Pick<StatusBannerProps, "tone" | "title" | "message"> {
  /** Of what was kept on the device: until it is sent it can be taken back. */
  keptKey?: string;
}

interface DeskOutcomeBannerProps {
  /** What the desk has just done. */
  outcome: DeskOutcome | undefined;
  /** Said of the pass that is open, while nothing was done with it. */
  verdict: DeskVerdict | undefined;
  queue: DeskOfflineQueue;
  onTakenBack: () => void;
}

export function DeskOutcomeBanner({ outcome, verdict, queue, onTakenBack }: DeskOutcomeBannerProps) {
  const { t } = useTranslation("eventDesk");
  if (!outcome)
    return (
      verdict && (
        <StatusBanner tone={verdict.tone} title={t(verdict.titleKey)} message={t(verdict.messageKey, verdict.values)} />
      )
    );
  const { keptKey = "", ...banner } = outcome;
  // Once it is sent, the panel above tells how it went.
  const isShown = !keptKey || queue.waiting.some(({ request_key }) => request_key === keptKey);
  return (
    <>
      {isShown && <StatusBanner {...banner} />}
      {queue.canTakeBack(keptKey) && (
        <Button variant="tertiary" fitContent onClick={() => void queue.dismiss(keptKey).then(onTakenBack)}>
          {t("offline.takeBack")}
        </Button>
      )}
    </>
  );
}
