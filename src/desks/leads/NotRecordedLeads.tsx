/*
 * Lists captures that the server doesn't have, one row for each with whatever was noted, and hands
 * a dismissal back to the caller by the capture's id. A second component supplies that list for
 * one link from what the device has kept, and wires dismissal to the store. Neither component
 * sends anything or filters by state, so waiting and refused captures look alike except for the
 * reason of a refusal.
 */
import { useQuery } from "@tanstack/react-query";
import { refresh } from "@/kernel/cache/refresh";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { useLeadLabels } from "@/site/useLeadLabels";
import { leadCaptureStore, type LeadCaptureRecord } from "./lead-capture-store";
import { keptCapturesQuery } from "./useLeadCaptureQueue";

interface NotRecordedLeadsProps {
  captures: LeadCaptureRecord[];
  onDismiss: (captureId: string) => void;
}

/** Everything that was noted about them, to be written down elsewhere. */
export function NotRecordedLeads({ captures, onDismiss }: NotRecordedLeadsProps) {
  const { t, format } = useLeadLabels();
  // An empty list gives no callout at all, so a caller needn't check first.
  if (!captures.length) return null;
  return (
    <Callout iconName="error-circle">
      <b className="tw:font-semibold">{t("scanner.refusedTitle", { count: captures.length })}</b>
      <ul className="tw:flex tw:w-full tw:flex-col tw:gap-3">
        {captures.map(({ capture_uuid, code, at, rating, contact, notes, refusal }) => (
          <li key={capture_uuid} className="tw:flex tw:items-start tw:justify-between tw:gap-3">
            <span className="tw:min-w-0 tw:wrap-anywhere">
              {[t("scanner.badge", { code }), format.moment(at), rating, contact && t("contact.refused")]
                .filter(Boolean)
                .join(" · ")}
              {notes && <span className="tw:block tw:whitespace-pre-line">{notes}</span>}
              {refusal && <span className="tw:block">{t([`errors.codes.${refusal}`, "errors.generic"])}</span>}
            </span>
            <Button
              variant="tertiary"
              size="sm"
              className="tw:shrink-0"
              aria-label={t("scanner.dismissOne", { code })}
              onClick={() => onDismiss(capture_uuid)}
            >
              {t("scanner.dismiss")}
            </Button>
          </li>
        ))}
      </ul>
    </Callout>
  );
}

/** For the page of a scanner's link that has ended: what was still to be sent through it. */
export function LeadsLeftUnsent({ token }: { token: string }) {
  const { t } = useLeadLabels();
  // Reading and refreshing share this one query object, so the key that is refreshed is the key
  // that was read.
  const query = keptCapturesQuery(token);
  // Until the store has been read, and also if that first read fails, the list counts as empty and
  // nothing is shown.
  const { data: captures = [] } = useQuery(query);
  if (!captures.length) return null;
  // The refresh has to follow the removal: read any earlier, the store could still return the
  // dismissed capture.
  const dismiss = (captureId: string) =>
    leadCaptureStore.remove(captureId).then(() => refresh({ queryKey: query.queryKey }));
  return (
    <div className="tw:mt-4 tw:flex tw:flex-col tw:gap-3 tw:text-left">
      <p>{t("scanner.leftUnsent")}</p>
      <NotRecordedLeads captures={captures} onDismiss={(captureId) => void dismiss(captureId)} />
    </div>
  );
}
