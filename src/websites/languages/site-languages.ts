import { apiClient, type ClientOptions } from "@/kernel/api/api-client";
import { onlyTrue, textOr } from "@/kernel/api/fallback-fields";
import {
  flag,
  id,
  number,
  oneOf,
  optional,
  readAnswer,
  readSaved,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import * as v from "valibot";
import { listQuery, pagedQuery } from "@/kernel/cache/queries";
import { sitePath } from "../sites/site-queries";

/** A further language of a website. */
export const SiteLanguage = v.pipe(
  record({
    locale: text,
    name: text,
    /** How far Orin is. */
    jobStatus: oneOf("idle", "queued", "running", "failed"),
    jobError: optional(text),
    isPublished: onlyTrue,
    publishedAt: optional(text),
    counts: record({
      needsReview: number,
      accepted: number,
      edited: number,
      pending: number,
      failed: number,
      total: number,
      stale: number,
    }),
  }),
  v.transform((language) => ({ ...language, name: language.name || language.locale })),
);
export type SiteLanguage = Infer<typeof SiteLanguage>;

/** A text of the website with its translation into one language. */
export const SiteText = record(
  {
    id,
    place: text,
    status: textOr("pending"),
    source: text,
    translation: text,
    /** The original has changed since. */
    isStale: flag,
    /** Visitors read this translation. */
    isLive: flag,
    lockVersion: optional(number),
  },
  { otherNames: { source: "sourceText", lockVersion: "version" } },
);
export type SiteText = Infer<typeof SiteText>;

export const languagesPath = (brandId: string, siteId: string) => `${sitePath(brandId, siteId)}/languages`;
export const textsPath = (brandId: string, siteId: string, locale: string) =>
  `${languagesPath(brandId, siteId)}/${locale}/texts`;

export const languagesQuery = (brandId: string, siteId: string) =>
  listQuery({ path: languagesPath(brandId, siteId), of: SiteLanguage });
/** The texts of one language; the filter is `status`. */
export const textsQuery = (brandId: string, siteId: string, locale: string) =>
  pagedQuery({ path: textsPath(brandId, siteId, locale), of: SiteText });

/** What somebody decides on a text: it is good, it reads otherwise, or Orin tries again. */
export type TextReview = { status: "accepted" | "pending" } | { translation: string };

/** The writes that have to do with a website's languages. */
export const SiteTranslationsService = {
  /** Adds the languages that the site doesn't have yet. */
  translate: (brandId: string, siteId: string, locales: string[], attempt?: ClientOptions) =>
    apiClient.post(`${languagesPath(brandId, siteId)}/translate`, { locales }, attempt),
  async reviewTranslation(
    brandId: string,
    siteId: string,
    locale: string,
    textId: string,
    review: TextReview,
    expectedVersion: number | null,
    attempt?: ClientOptions,
  ) {
    const body = { ...review, ...(expectedVersion !== null && { expected_version: expectedVersion }) };
    return readAnswer(
      SiteText,
      await apiClient.patch(`${textsPath(brandId, siteId, locale)}/${textId}`, body, attempt),
    );
  },
  /** Gives the number of texts that were accepted, if the answer does. */
  async acceptAllTranslations(brandId: string, siteId: string, locale: string, attempt?: ClientOptions) {
    const answer = await apiClient.post(`${languagesPath(brandId, siteId)}/${locale}/accept-all`, {}, attempt);
    return readSaved(record({ accepted: number }), answer, undefined)?.accepted;
  },
  publishTranslation: (brandId: string, siteId: string, locale: string, attempt?: ClientOptions) =>
    apiClient.post(`${languagesPath(brandId, siteId)}/${locale}/publish`, {}, attempt),
  unpublishTranslation: (brandId: string, siteId: string, locale: string, attempt?: ClientOptions) =>
    apiClient.post(`${languagesPath(brandId, siteId)}/${locale}/unpublish`, {}, attempt),
};
