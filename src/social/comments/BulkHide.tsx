/*
 * Sends the ticked comments to be hidden in one request and reports the outcome. A bar with the
 * count and the button shows while something is chosen; a warning lists the comments that could
 * not be hidden. The parent owns the selection and this component owns the failures, so the
 * warning remains after the selection is cleared.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { showToast } from "@/kit/popups/toast";
import { Callout } from "@/kit/status/Callout";
import { SelectionFrame } from "@/kit/table/SelectionFrame";
import { labelled } from "@/kit/values/labelled";
import { BulkHideResult, commentsPath, describeBulkHideResult, type HideFailure, type SocialComment } from "./comments";

interface BulkHideProps {
  brandId: string;
  /**
   * Whole comments and not just ids, because the report on the result is made from them too.
   */
  chosen: SocialComment[];
  onClear: () => void;
}

/** Hides the ticked comments, and names those that still show. */
export function BulkHide({ brandId, chosen, onClear }: BulkHideProps) {
  const { t } = useTranslation("socialComments");
  // Filled from the last result and emptied when the warning is dismissed. A later success
  // replaces the list, also with an empty one.
  const [failures, setFailures] = useState<HideFailure[]>([]);
  const path = commentsPath(brandId);
  const hide = useWrite({
    // The comments are passed in at the click, so the request and the report speak of the same
    // ones even if the selection changes meanwhile.
    write: async (comments: SocialComment[], attempt) => {
      const comment_ids = comments.map(({ id }) => Number(id));
      return readAnswer(BulkHideResult, await apiClient.post(`${path}/bulk-hide`, { comment_ids }, attempt));
    },
    refreshes: { path },
    failure: t("toast.actionFailed"),
    // Runs when the request itself went through, even if single comments failed. The selection is
    // cleared only here, so after a failed request the ticks remain for another try.
    onSuccess(result, comments) {
      const report = describeBulkHideResult(result, comments, t);
      setFailures(report.failures);
      showToast(report.news, report.kind);
      onClear();
    },
  });
  // Both have to be empty before the bar goes away: after a partly failed run nothing is chosen
  // any more, but the failures must still be read.
  if (!failures.length && !chosen.length) return null;
  return (
    <div className="tw:sticky tw:bottom-4 tw:z-10 tw:flex tw:flex-col tw:gap-2">
      {failures.length > 0 && (
        <Callout
          iconName="warning"
          role="alert"
          className="tw:shadow-lg"
          onDismiss={() => setFailures([])}
          dismissLabel={t("bulk.dismiss")}
        >
          <p className="tw:font-medium">{t("bulk.failuresTitle")}</p>
          <ul>
            {failures.map(({ id, fan, message }) => (
              <li key={id}>{labelled(fan, message)}</li>
            ))}
          </ul>
        </Callout>
      )}
      {chosen.length > 0 && (
        <SelectionFrame
          aria-label={t("bulk.label")}
          count={t("bulk.selected", { count: chosen.length })}
          clearLabel={t("bulk.clear")}
          onClear={onClear}
        >
          <Button size="sm" data-confirms isLoading={hide.isPending} onClick={() => hide.start(chosen)}>
            {t("bulk.hide")}
          </Button>
        </SelectionFrame>
      )}
    </div>
  );
}
