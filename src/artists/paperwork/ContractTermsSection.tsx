/*
 * Lists how each compared term of a contract stands to the offer, sums that up in one sentence,
 * and takes in the signed copy. The comparison arrives ready-made on the paper; this code only
 * counts and words it. The count is used twice, for the summary and as part of what
 * `addSignedCopy` is given. Whether a copy can be uploaded depends both on `canEdit` and on the
 * paper's own `allowedActions`.
 */
import { useState } from "react";
import { isAbortError } from "@/kernel/api/failures";
import { claimFailure } from "@/kernel/form/untold-failures";
import { Badge } from "@/kit/badges/Badge";
import { statusVariant } from "@/kit/badges/StatusBadge";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { fileRefusal } from "../chosen-file";
import { PaperDrop } from "./AddPaperworkFileDialog";
import type { PaperworkPaper, TermComparison } from "./papers";
import { usePaperworkActions } from "./usePaperworkActions";
import { usePaperworkLabels } from "./usePaperworkLabels";

interface ContractTermsSectionProps {
  eventId: string;
  paper: PaperworkPaper;
  canEdit: boolean;
}

/** How an agent's contract stands to the offer, and the copy that the organiser has signed. */
export function ContractTermsSection({ eventId, paper, canEdit }: ContractTermsSectionProps) {
  const { t } = usePaperworkLabels();
  const { addSignedCopy } = usePaperworkActions(eventId);
  const [error, setError] = useState<string>();
  const { id: paperId, version, comparison } = paper;
  // Terms missing from the contract count as differing, but unknown ones do not. States of same,
  // different, not_in_contract and unknown give 2. The pattern is anchored at both ends, so only
  // these two exact states match.
  const differing = comparison.filter(({ state }) => /^(different|not_in_contract)$/.test(state)).length;

  // A refused file stops here and is never sent. The error is set before that check, so choosing
  // an acceptable file clears the earlier message.
  async function upload(file: File) {
    const refusal = fileRefusal(file);
    setError(refusal && t(`paperwork.errors.${refusal}`));
    if (refusal) return;
    try {
      // Null says that there was nothing to compare, which is not the same as 0, where a
      // comparison was made and no term counted as differing. The paper's version goes along with
      // the file.
      await addSignedCopy({ paperId, version, file, differing: comparison.length ? differing : null });
    } catch (failure) {
      // An aborted upload is passed over without a message; every other failure is claimed and
      // told under the drop area.
      if (!isAbortError(failure)) setError(claimFailure(failure));
    }
  }
  return (
    <Part title={t("paperwork.contract.title")} data-walkthrough="em-paperwork-contract">
      <p>
        {(!comparison.length && t("paperwork.contract.noOffer")) ||
          (differing
            ? t("paperwork.contract.differentSummary", { count: differing })
            : t("paperwork.contract.sameSummary"))}
      </p>
      {comparison.length > 0 && (
        <ul className="tw:flex tw:flex-col tw:gap-3">
          {comparison.map((row) => (
            <ContractTermRow key={row.term} row={row} />
          ))}
        </ul>
      )}
      {paper.status === "applied" && paper.hasSignedCopy && (
        <Callout iconName="tick-circle">{t("paperwork.contract.done")}</Callout>
      )}
      {canEdit && paper.allowedActions.includes("upload_signed_copy") && (
        <>
          <p>{t("paperwork.contract.howToSign")}</p>
          <PaperDrop
            label={t("paperwork.contract.upload")}
            hint={t("paperwork.contract.uploadHint")}
            error={error}
            isBusy={addSignedCopy.isPending}
            onFile={(file) => void upload(file)}
          />
        </>
      )}
      {addSignedCopy.dialog}
    </Part>
  );
}

/**
 * Has no entry for `unknown`, so `statusVariant` has to settle the look of that state by itself.
 */
const LOOKS = { same: "success", different: "danger", not_in_contract: "pending" } as const;

/**
 * A term without a translation is shown by its raw key. For an unknown state the line with both
 * values is left out and only the badge remains.
 */
function ContractTermRow({ row: { term, state, contract, offer } }: { row: TermComparison }) {
  const { t, valueText } = usePaperworkLabels();
  return (
    <li>
      <div className="tw:flex tw:items-center tw:gap-2">
        <span className="tw:font-medium">{t(`paperwork.terms.${term}`, { defaultValue: term })}</span>
        <Badge size="small" variant={statusVariant(state, LOOKS)} text={t(`paperwork.compare.${state}`)} />
      </div>
      {state !== "unknown" && (
        <div className="tw:text-sm tw:text-ink-soft">
          {t("paperwork.compare.line", { contract: valueText(term, contract), offer: valueText(term, offer) })}
        </div>
      )}
    </li>
  );
}
