/*
 * Gathers the writes that the ideas panel can make: applying one idea or many, dismissing,
 * undoing, restoring, and asking Orin for more. They share one refresh, of everything under the
 * website's path. Only applying or dismissing a single idea calls `onDecided`, and only once the
 * write has succeeded.
 */
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { sitePath } from "../sites/site-queries";
import type { SiteSuggestion } from "../sites/site-records";
import { WebsiteBuilderService } from "../sites/website-builder-service";
import { draftOf } from "./idea-drafts";
import type { ApplyRequest } from "./IdeaCard";

/** What can be done with Orin's ideas. `onDecided` hears of each that the user has decided. */
export function useIdeaMutations(brandId: string, siteId: string, onDecided?: (ideaId: string) => void) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "ideas" });
  // An idea may change anything on the draft website.
  const refreshes = { path: sitePath(brandId, siteId) };

  const apply = useWrite({
    write: ({ idea, texts }: ApplyRequest, attempt) =>
      WebsiteBuilderService.applyIdea(brandId, siteId, idea.id, texts, attempt),
    onSuccess: (_, { idea }) => onDecided?.(idea.id),
    refreshes,
    success: t("toasts.applied"),
    failure: t("errors.applyFailed"),
  });
  const applyAll = useWrite({
    async write(ideas: SiteSuggestion[], attempt) {
      // One request for each idea, all under the same attempt. `draftOf` gets no words of the
      // user's here, so Orin's texts are what is sent.
      const requests = ideas.map((idea) =>
        WebsiteBuilderService.applyIdea(brandId, siteId, idea.id, draftOf(idea), attempt),
      );
      // Waits for every request, so that one refusal doesn't hide the ideas that did get through.
      const outcomes = await Promise.allSettled(requests);
      const failed = outcomes.filter(({ status }) => status === "rejected");
      // The write as a whole fails only if no idea was applied. With 3 ideas and 1 refusal it
      // returns 2, and the message tells of 2 out of 3.
      if (failed.length === ideas.length) throw (failed[0] as PromiseRejectedResult).reason;
      return ideas.length - failed.length;
    },
    confirm: ({ length: count }) => ({
      title: t("applyAllConfirmTitle", { count }),
      message: t("applyAllConfirmBody"),
      confirmLabel: t("apply"),
    }),
    refreshes,
    success: (applied, { length: total }) =>
      applied === total
        ? t("toasts.appliedAll", { count: total })
        : t("toasts.appliedSome", { replace: { applied, total } }),
    failure: t("errors.applyFailed"),
  });
  const dismiss = useWrite({
    write: ({ id }: SiteSuggestion, attempt) =>
      WebsiteBuilderService.decideIdea(brandId, siteId, id, "dismiss", attempt),
    onSuccess: (_, { id }) => onDecided?.(id),
    refreshes,
    success: t("toasts.dismissed"),
    failure: t("errors.dismissFailed"),
  });
  // Asks for confirmation first, unlike `restore`, which brings an idea back at once.
  const undo = useWrite({
    write: ({ id }: SiteSuggestion, attempt) => WebsiteBuilderService.decideIdea(brandId, siteId, id, "undo", attempt),
    confirm: { title: t("undoConfirmTitle"), message: t("undoConfirmBody"), confirmLabel: t("undo") },
    refreshes,
    success: t("toasts.undone"),
    failure: t("errors.undoFailed"),
  });
  const restore = useWrite({
    write: ({ id }: SiteSuggestion, attempt) =>
      WebsiteBuilderService.decideIdea(brandId, siteId, id, "restore", attempt),
    refreshes,
    success: t("toasts.restored"),
    failure: t("errors.restoreFailed"),
  });
  const ask = useWrite({
    write: (task: "check" | "fill", attempt) => WebsiteBuilderService.askForIdeas(brandId, siteId, task, attempt),
    refreshes,
    // One write serves both tasks, so its input has to tell which message fits.
    failure: (_, task) => t(task === "fill" ? "errors.fillFailed" : "errors.refreshFailed"),
  });
  return { apply, applyAll, dismiss, undo, restore, ask };
}
