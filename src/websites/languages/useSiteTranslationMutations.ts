/*
 * Wraps the language requests of one website in `useWrite`, which takes their messages, the path
 * to refresh and, where visitors are affected, a question to confirm first. The functions get the
 * locale with each call, so one set of writes serves all languages of the site. Reviews alone go
 * through `changeAtOnce`, which ties them to a single text in the list.
 */
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { changeAtOnce } from "@/social/change-at-once";
import { languagesPath, SiteText, SiteTranslationsService, textsPath } from "./site-languages";
import type { SiteLanguage, TextReview } from "./site-languages";

interface ReviewedText {
  text: SiteText;
  review: TextReview;
  /** The version that the user has seen. */
  version: number | null;
}

/** What can be done with a website's languages. Everything of theirs is read again afterwards, also after a failure. */
export function useSiteTranslationMutations(brandId: string, siteId: string) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "languages" });
  // The path of each language's texts begins with this one, as in ".../languages" and
  // ".../languages/fr/texts", so it stands for the counts and the texts together.
  const refreshes = { path: languagesPath(brandId, siteId) };

  const translate = useWrite({
    write: (locales: string[], attempt) => SiteTranslationsService.translate(brandId, siteId, locales, attempt),
    refreshes,
    success: t("toasts.started"),
    failure: t("errors.translateFailed"),
  });
  const review = useWrite({
    // The `change` function returns the text as it is, so no outcome is entered ahead of the
    // server's answer. `version` is passed on untouched: null, as "Undo" sends it, means that the
    // request names no expected version.
    write: ({ locale, text: { id }, review: change, version }: ReviewedText & { locale: string }, attempt) =>
      changeAtOnce(
        { path: textsPath(brandId, siteId, locale), id, change: (text: SiteText) => text, of: SiteText },
        () => SiteTranslationsService.reviewTranslation(brandId, siteId, locale, id, change, version, attempt),
      ),
    refreshes,
    failure: { version_conflict: t("conflict.reloaded"), otherwise: t("errors.reviewFailed") },
  });
  const acceptAll = useWrite({
    write: ({ locale }: SiteLanguage, attempt) =>
      SiteTranslationsService.acceptAllTranslations(brandId, siteId, locale, attempt),
    refreshes,
    // If the answer gives no number, the count of texts to review from the language as it was
    // passed in stands in. An answered 0 is kept, since `??` replaces only null and undefined.
    success: (accepted, { counts }) => t("toasts.acceptedAll", { replace: { number: accepted ?? counts.needsReview } }),
    failure: t("errors.reviewFailed"),
  });
  const publish = useWrite({
    write: ({ locale }: SiteLanguage, attempt) =>
      SiteTranslationsService.publishTranslation(brandId, siteId, locale, attempt),
    // With 4 texts to review the question mentions the 4, and with 0 it falls back to the plain
    // body. The button's label depends on whether the language is live already.
    confirm: ({ name: language, isPublished, counts: { needsReview: number } }) => ({
      title: t("publishConfirm.title", { language }),
      message: number ? t("publishConfirm.unreviewed", { replace: { number } }) : t("publishConfirm.body"),
      confirmLabel: t(isPublished ? "publishChanges" : "publish"),
    }),
    refreshes,
    success: (_, { name: language }) => t("toasts.published", { language }),
    failure: t("errors.publishFailed"),
  });
  const unpublish = useWrite({
    write: ({ locale }: SiteLanguage, attempt) =>
      SiteTranslationsService.unpublishTranslation(brandId, siteId, locale, attempt),
    confirm: ({ name: language }) => ({
      title: t("unpublishConfirm.title", { language }),
      message: t("unpublishConfirm.body"),
      confirmLabel: t("unpublish"),
      tone: "danger",
    }),
    refreshes,
    success: (_, { name: language }) => t("toasts.unpublished", { language }),
    failure: t("errors.publishFailed"),
  });
  return { translate, review, acceptAll, publish, unpublish };
}
