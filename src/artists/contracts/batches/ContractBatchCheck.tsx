/*
 * Shows a preview as the server returned it: warnings drawn from its counts on top, then one row
 * for each contract with its fee, its missing details and its problem. It keeps no state and asks
 * the server nothing; the chooser passes in the preview and whether the batch is to be sent. That
 * second value changes the wording of the badges and decides whether the note about drafts can
 * appear.
 */
import { Badge } from "@/kit/badges/Badge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Callout } from "@/kit/status/Callout";
import { comma } from "@/kit/values/sentences";
import { EventOffNotice } from "@/workspace/EventOffNotice";
import type { ContractBatchPreview } from "./contract-batches";
import { useBatchLabels } from "./useBatchLabels";

/** Every contract of a batch, before any is made. */
export function ContractBatchCheck({ preview, sends }: { preview: ContractBatchPreview; sends: boolean }) {
  const { t, money, placeholder } = useBatchLabels();
  const { counts, contracts, templateName: template } = preview;
  // Only a batch that is sent can have contracts held back as drafts, so in draft mode this is 0
  // and the note disappears. With one person lacking an email address and nobody lacking details,
  // sending gives 1 + 0 = 1.
  const kept = sends ? counts.noEmail + counts.needsDetails : 0;
  return (
    <>
      <EventOffNotice />
      <p>{t("check.intro", { count: contracts.length, template })}</p>
      {kept > 0 && <Callout>{t("check.keptAsDrafts", { count: kept })}</Callout>}
      {counts.hasContract > 0 && (
        <Callout iconName="warning">{t("check.hasContract", { count: counts.hasContract })}</Callout>
      )}
      {counts.notFound > 0 && <Callout iconName="warning">{t("check.notFound", { count: counts.notFound })}</Callout>}
      <div className="tw:max-h-[420px] tw:overflow-y-auto">
        <RecordList>
          {contracts.map(({ id, name, hasContract, problem, feeCents, currency, missing }) => (
            <RecordRow
              key={id}
              title={name}
              notes={[
                feeCents === null ? t("check.noFee") : money(feeCents, currency),
                missing.length > 0 && t("check.missing", { details: missing.map(placeholder).join(comma()) }),
              ]}
            >
              {hasContract && <Badge size="small" variant="silver" text={t("choose.hasContract")} />}
              {problem ? (
                <Badge size="small" variant="pending" text={t(`check.problem.${problem}`)} />
              ) : (
                <Badge size="small" variant="success" text={t(sends ? "check.ready" : "check.draftReady")} />
              )}
            </RecordRow>
          ))}
        </RecordList>
      </div>
    </>
  );
}
