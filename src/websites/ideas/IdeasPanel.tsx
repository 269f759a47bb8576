/*
 * Lists the open ideas for a site by category, and holds the texts that the user has reworded but
 * not yet applied. These drafts live here and not in the cards, so they outlast an idea that
 * vanishes from the list, and the panel can report unsaved work to its surroundings. Applying and
 * dismissing go through the shared mutations, which are given forget for clearing a draft. The
 * list also tells whether a check is running, and its end triggers a reload of the site.
 */
import { useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { refresh } from "@/kernel/cache/refresh";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import type { PanelProps } from "../editor/panels";
import { sitePath } from "../sites/site-queries";
import type { SiteSuggestion } from "../sites/site-records";
import { useSiteIdeas } from "./useSiteIdeas";
import { DecidedIdeasList } from "./DecidedIdeasList";
import { draftOf, editableKeys, isRewritten, type IdeaDraft } from "./idea-drafts";
import { ideaDestination, useIdeaTexts } from "./idea-texts";
import { IdeaCard } from "./IdeaCard";
import { useIdeaMutations } from "./useIdeaMutations";

/**
 * Also the order of the sections on the page. "other" has to stay in it, as it takes in the
 * categories that are not named here; without it their ideas would appear in no section.
 */
const CATEGORIES = ["events", "growth", "content", "design", "seo", "accessibility", "inbox", "other"];
const categoryOf = ({ category }: SiteSuggestion) => (CATEGORIES.includes(category) ? category : "other");
const isImportant = ({ priority }: SiteSuggestion) => priority === "high";

/** What Orin would change on a website. */
export function IdeasPanel({ brandId, site, onUnsaved, goTo }: PanelProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "ideas" });
  const ideas = useSiteIdeas(brandId, site.id);
  // Each with its idea, which a colleague may take out of the list.
  const [drafts, setDrafts] = useState<Record<string, { idea: SiteSuggestion; own: IdeaDraft }>>({});
  // Builds on the latest state and not on the drafts of this render, so that several calls in a
  // row do not bring each other's drafts back.
  const forget = (ideaId: string) =>
    setDrafts((all) => Object.fromEntries(Object.entries(all).filter(([id]) => id !== ideaId)));
  const { apply, applyAll, dismiss, ask } = useIdeaMutations(brandId, site.id, forget);

  // What she may do by herself is done by now.
  const wasChecking = useRef(false);
  // Acts only when a check goes from running to finished. The ref starts as false, so opening the
  // panel with no check running reloads nothing.
  useEffect(() => {
    if (wasChecking.current && !ideas.runPending) void refresh({ path: sitePath(brandId, site.id) });
    // Has to come after the comparison, which needs the value from the run before.
    wasChecking.current = ideas.runPending;
  }, [ideas.runPending, brandId, site.id]);

  // A draft typed back to the original wording stays in the state but does not count as rewritten.
  const rewritten = Object.values(drafts).filter(({ idea, own }) => isRewritten(idea, own));
  const isUnsaved = rewritten.length > 0;
  // Depends on the yes or no and not on the drafts, so further typing does not report again. The
  // cleanup withdraws the report when the last rewritten text is gone and also when the panel
  // closes.
  useEffect(() => {
    if (!isUnsaved) return undefined;
    onUnsaved(true);
    return () => onUnsaved(false);
  }, [isUnsaved, onUnsaved]);

  const open = ideas.data;
  // Rewritten ideas that are no longer open. While the list has not loaded nothing can be said, so
  // none are reported. With drafts for A and B and only B still open, A is shown with its texts
  // for copying.
  const decidedElsewhere = rewritten.filter(({ idea }) => open && !open.some(({ id }) => id === idea.id));
  // What the button for applying all takes: ideas that can be applied, have texts, and were not
  // reworded, as it passes on the ideas without any drafts. Of five open ideas with one manual and
  // one reworded, three remain. The button appears from two upwards.
  const written = (open ?? []).filter(
    (idea) => idea.canApply && editableKeys(idea).length > 0 && !rewritten.some((each) => each.idea.id === idea.id),
  );
  // One decision at a time: while it is pending, the buttons of every card are locked.
  const isDeciding = apply.isPending || applyAll.isPending || dismiss.isPending;
  // Covers the request for a check as well as the check itself, so a second one cannot be started
  // from these buttons in between.
  const isChecking = ideas.runPending || ask.isPending;
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <p className="tw:text-sm tw:text-ink-soft">{t("intro")}</p>
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button
          variant="tertiary"
          size="sm"
          data-confirms
          startIcon={<Icon name="intelligence" size={16} />}
          disabled={isChecking}
          onClick={() => ask.start("fill")}
        >
          {t("fill")}
        </Button>
        <Button variant="ghost" size="sm" data-confirms disabled={isChecking} onClick={() => ask.start("check")}>
          {t("refresh")}
        </Button>
      </div>
      <p className="tw:text-xs tw:text-ink-soft">{t("fillHint")}</p>
      {ideas.runPending && <output className="tw:text-sm">{t("checking")}</output>}
      {decidedElsewhere.map(({ idea, own }) => (
        <DecidedElsewhere key={idea.id} idea={idea} own={own} onDiscard={() => forget(idea.id)} />
      ))}
      <LoadState
        of={ideas}
        loading={<LoadingPanel rows={4} label={t("loading")} />}
        failedTitle={t("loadError")}
        empty={<EmptyState iconName="intelligence" title={t("emptyTitle")} description={t("emptyBody")} />}
      >
        {(all) => (
          <>
            {written.length > 1 && (
              <Button variant="tertiary" size="sm" disabled={isDeciding} onClick={() => applyAll.start(written)}>
                {t("applyAll", { count: written.length })}
              </Button>
            )}
            {CATEGORIES.filter((category) => all.some((idea) => categoryOf(idea) === category)).map((category) => (
              <section key={category} className="tw:flex tw:flex-col tw:gap-3">
                <h3 className="tw:text-sm tw:font-semibold">{t(`categories.${category}`)}</h3>
                {all
                  .filter((idea) => categoryOf(idea) === category)
                  .toSorted((one, other) => Number(isImportant(other)) - Number(isImportant(one)))
                  .map((idea) => (
                    <IdeaCard
                      key={idea.id}
                      idea={idea}
                      draft={draftOf(idea, drafts[idea.id]?.own)}
                      onDraft={(own) => setDrafts((held) => ({ ...held, [idea.id]: { idea, own } }))}
                      onApply={apply.start}
                      onDismiss={() => dismiss.start(idea)}
                      onShow={() => {
                        // Turns the idea into the editor section and the place within it that goTo
                        // expects.
                        const { section, place } = ideaDestination(idea);
                        goTo(section, place);
                      }}
                      isBusy={isDeciding}
                      isApplying={apply.pendingInput?.idea.id === idea.id}
                    />
                  ))}
              </section>
            ))}
            {!!ideas.limit && all.length >= ideas.limit && (
              <p className="tw:text-xs tw:text-ink-soft">{t("listLimit", { count: ideas.limit })}</p>
            )}
          </>
        )}
      </LoadState>
      <DecidedIdeasList brandId={brandId} siteId={site.id} />
      {applyAll.dialog}
    </div>
  );
}

interface DecidedElsewhereProps {
  idea: SiteSuggestion;
  /**
   * Combined with the idea by draftOf, the same way as for a card, so each text appears as the
   * user last saw it.
   */
  own: IdeaDraft;
  /**
   * Removes the draft from the panel's state, after which this notice is gone and the idea no
   * longer counts as unsaved.
   */
  onDiscard: () => void;
}

/** Keeps the words that the user had for an idea on which a colleague was faster. */
function DecidedElsewhere({ idea, own, onDiscard }: DecidedElsewhereProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "ideas" });
  const { title } = useIdeaTexts()(idea);
  return (
    <Callout role="alert" iconName="warning">
      <strong>{t("decidedElsewhere.title", { idea: title })}</strong>
      <p>{t("decidedElsewhere.body")}</p>
      {Object.entries(draftOf(idea, own)).map(([key, text]) => (
        <div key={key} className="tw:flex tw:items-start tw:gap-2">
          <p className="tw:whitespace-pre-line">{text}</p>
          <Clipboard text={text} />
        </div>
      ))}
      <Button variant="tertiary" size="xs" onClick={onDiscard}>
        {t("decidedElsewhere.discard")}
      </Button>
    </Callout>
  );
}
