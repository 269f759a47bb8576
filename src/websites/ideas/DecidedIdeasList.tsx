/*
 * Shows the decided ideas of a site page by page, each with a sentence on how it was decided and,
 * where possible, a button that reverses the decision. Status drives both: a dismissed idea is
 * restored, an applied one is undone. The rows come from a query that loads further pages on
 * demand, and the undo brings its own dialog, which has to be rendered here.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { decidedIdeasQuery } from "../sites/site-queries";
import type { SiteSuggestion } from "../sites/site-records";
import { useIdeaTexts } from "./idea-texts";
import { useIdeaMutations } from "./useIdeaMutations";

/** The ideas that were applied or dismissed, and the way back from both. */
export function DecidedIdeasList({ brandId, siteId }: { brandId: string; siteId: string }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "ideas" });
  const format = useFormat();
  const textsOf = useIdeaTexts();
  const ideas = useShowMore(decidedIdeasQuery(brandId, siteId));
  const { undo, restore } = useIdeaMutations(brandId, siteId);

  // A known person comes first, whatever the source: an applied idea from the autopilot with a
  // name on it reads as applied by that person. Without a name, a dismissal tells only its date,
  // and an applied idea is told apart by whether the autopilot was its source.
  function outcomeOf({ status, source, decidedAt, decidedBy }: SiteSuggestion) {
    const replace = { date: format.day(decidedAt, { fallback: "" }), name: decidedBy?.name };
    const isDismissed = status === "dismissed";
    if (decidedBy?.name) return t(isDismissed ? "decided.dismissedBy" : "decided.appliedBy", { replace });
    if (isDismissed) return t("decided.dismissedOn", { replace });
    return t(source === "autopilot" ? "decided.appliedByAutopilot" : "decided.appliedOn", { replace });
  }
  function wayBack(idea: SiteSuggestion) {
    const isDismissed = idea.status === "dismissed";
    // A dismissed idea can be brought back in any case, an applied one only while the record says
    // so. Null leaves the row without a button.
    if (!isDismissed && !idea.canUndo) return null;
    // Both writes take the whole idea. Comparing the pending input's id makes only the button of
    // that row show progress.
    const write = isDismissed ? restore : undo;
    return (
      <Button
        variant="tertiary"
        size="xs"
        data-confirms={isDismissed || undefined}
        isLoading={write.pendingInput?.id === idea.id}
        onClick={() => write.start(idea)}
      >
        {t(isDismissed ? "bringBack" : "undo")}
      </Button>
    );
  }
  return (
    <section aria-label={t("decided.title")} className="tw:border-t tw:border-line tw:pt-4">
      <h3 className="tw:mb-1 tw:text-sm tw:font-semibold">{t("decided.title")}</h3>
      <LoadState
        of={ideas}
        loading={<LoadingPanel rows={2} label={t("loading")} />}
        failedTitle={t("loadError")}
        empty={<p className="tw:text-sm tw:text-ink-soft">{t("decided.empty")}</p>}
      >
        {(rows) => (
          <>
            <RecordList>
              {rows.map((idea) => (
                <RecordRow key={idea.id} title={textsOf(idea).title} notes={outcomeOf(idea)}>
                  {wayBack(idea)}
                </RecordRow>
              ))}
            </RecordList>
            {ideas.isError ? (
              <RetryPanel title={t("loadError")} isRetrying={ideas.isFetching} onRetry={ideas.refetch} />
            ) : (
              <ShowMoreButton of={ideas} label={t("decided.showOlder")} />
            )}
          </>
        )}
      </LoadState>
      {undo.dialog}
    </section>
  );
}
