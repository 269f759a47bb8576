/*
 * Bundles the writes on a whole website, each built with `useWrite` from a request, its messages,
 * the cache to refresh and, where needed, a question beforehand. Creating, publishing and deleting
 * do more than send one request: they add pages, wait for unfinished saves, or compare the website
 * with its current state. The hook renders nothing itself, so whoever uses it must place the
 * returned `dialogs`, or the questions can't be seen.
 */
import type { TFunction } from "i18next";
import { useTranslation } from "react-i18next";
import { ShownFailure } from "@/kernel/api/failures";
import { queryClient } from "@/kernel/cache/query-client";
import { keyOfPath } from "@/kernel/cache/refresh";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useWrite } from "@/kernel/form/useWrite";
import { openTab } from "@/kernel/open-tab";
import { showToast } from "@/kit/popups/toast";
import { runningWritesSucceed } from "../saving/site-writes";
import { sitePath, siteQuery, sitesPath } from "./site-queries";
import type { Site } from "./site-records";
import { WebsiteBuilderService } from "./website-builder-service";

/**
 * An event's website has its own wording; the keys differ, but the shape and the danger tone are
 * the same for both.
 */
const confirmUnpublish = (t: TFunction<"websiteBuilder">, isEventSite: boolean) => ({
  title: t(isEventSite ? "eventSite.unpublish.title" : "publish.unpublishTitle"),
  message: t(isEventSite ? "eventSite.unpublish.body" : "publish.unpublishBody"),
  confirmLabel: t(isEventSite ? "eventSite.unpublish.confirm" : "publish.unpublishConfirm"),
  tone: "danger" as const,
});

/** What can be done with a whole website. The screen places `dialogs`, which ask before one goes offline or for good, or loses its look. */
export function useSiteActions(brandId: string) {
  const { t } = useTranslation("websiteBuilder");
  // Shared by the writes that change what the brand's list shows.
  const refreshes = { path: sitesPath(brandId) };
  // The event's line-up says where the public finds it.
  const refreshesPublic = { ...refreshes, queryKey: ["opsweave", "lineup"] };

  // Resolves once the website exists, whether or not its starter pages could be added. Callers get
  // both facts and can go on to `site.id` either way.
  const createSite = useWrite({
    async write(payload: Record<string, unknown>, attempt) {
      const site = await WebsiteBuilderService.createSite(brandId, payload, attempt);
      // Without a template there are no pages to add, so this counts as complete and no second
      // request is made.
      if (!payload.structural_template) return { site, isScaffolded: true };
      const scaffolding = WebsiteBuilderService.scaffoldSite(brandId, site.id, attempt);
      // A failure here must not reject: the website is already made, and reporting that creation
      // failed would invite a second one. The outcome becomes a boolean instead.
      const isScaffolded = await scaffolding.then(
        () => true,
        () => false,
      );
      return { site, isScaffolded };
    },
    refreshes,
    // The two messages exclude each other. With `isScaffolded` false this gives no text, and
    // `onSuccess` shows the warning in its place.
    success: ({ isScaffolded }) => (isScaffolded ? t("toasts.created") : undefined),
    onSuccess: ({ isScaffolded }) => isScaffolded || showToast(t("toasts.createdPartial"), "warning"),
    failure: t("errors.createFailed"),
  });
  const publishSite = useWrite({
    async write({ id }: Site, attempt) {
      // Edits that are still being saved would be missing from what goes online, so publishing
      // waits for them first. If one fails, nothing is published, and the user reads about the
      // unsaved drafts instead of the general failure.
      if (!(await runningWritesSucceed(id))) throw new ShownFailure(t("publish.unsavedDrafts"));
      return WebsiteBuilderService.publishSite(brandId, id, attempt);
    },
    refreshes: refreshesPublic,
    success: t("toasts.published"),
    failure: t("errors.publishFailed"),
  });
  // Refreshes the line-up as well as the list, as publishing does, because the public address
  // changes with both.
  const unpublishSite = useWrite({
    write: ({ id }: Site, attempt) => WebsiteBuilderService.unpublishSite(brandId, id, attempt),
    confirm: ({ eventId }) => confirmUnpublish(t, !!eventId),
    refreshes: refreshesPublic,
    success: t("toasts.unpublished"),
    failure: t("errors.unpublishFailed"),
  });
  const deleteSite = useWrite({
    // Compares whether the website is published, not its whole record. A card showing a draft
    // gives [false]; if the current record gives [true], the deletion stops. Other edits made
    // since, such as a new name, don't stand in the way.
    async write(site: Site, attempt) {
      // A colleague may have put it online since.
      await checkUnchanged(siteQuery(brandId, site.id), site, ({ status }) => [status === "published"]);
      return WebsiteBuilderService.deleteSite(brandId, site.id, attempt);
    },
    confirm: ({ name }) => ({
      title: t("card.deleteConfirm", { name }),
      message: t("card.deleteBody"),
      confirmLabel: t("card.delete"),
      tone: "danger",
    }),
    // Drops what is cached for the deleted website, so that it can't be shown again from there.
    onSuccess: (_, { id }) => queryClient.removeQueries({ queryKey: keyOfPath(sitePath(brandId, id)) }),
    refreshes,
    success: t("toasts.deleted"),
    failure: t("errors.deleteFailed"),
  });
  const previewSite = useWrite({
    // `openTab` gets a function, not an address, so it can try the tab before the preview is
    // requested. With pop-ups blocked, no preview is made.
    write: ({ id }: Site, attempt) =>
      openTab(async () => (await WebsiteBuilderService.previewSite(brandId, id, attempt)).url),
    failure: t("errors.previewFailed"),
  });
  const applyBrandKit = useWrite({
    write: ({ id }: Site, attempt) => WebsiteBuilderService.applyBrandKit(brandId, id, attempt),
    confirm: {
      title: t("card.applyBrandKitTitle"),
      message: t("card.applyBrandKitBody"),
      confirmLabel: t("card.applyBrandKit"),
    },
    refreshes,
    success: t("toasts.brandKitApplied"),
    failure: t("errors.brandKitFailed"),
  });

  // Just the writes that ask first have a dialog here. One that gains a `confirm` must be added to
  // this list.
  const dialogs = [unpublishSite.dialog, deleteSite.dialog, applyBrandKit.dialog];
  return { createSite, publishSite, unpublishSite, deleteSite, previewSite, applyBrandKit, dialogs };
}
