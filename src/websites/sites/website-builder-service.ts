/*
 * Turns each write of the website builder into a request and, where callers need the result, reads
 * the answer through a schema. Paths come from helpers that nest pages, blocks, collections and
 * media under brand and website. `one` and `many` do the reading for single records and for lists;
 * methods without them hand back the raw answer. Payloads mostly pass through as given, so callers
 * must already use the server's names. Nothing is cached or refreshed here; that is left to the
 * hooks that call these methods.
 */
import { apiClient, type ClientOptions } from "@/kernel/api/api-client";
import { readPage } from "@/kernel/api/page";
import { listOrNone } from "@/kernel/api/fallback-fields";
import { flag, number, oneOf, optional, readAnswer, readSaved, record, text } from "@/kernel/api/record";
import type { Infer, Schema } from "@/kernel/api/record";
import type { Attempt } from "@/kernel/form/useWrite";
import { uploadToStorage } from "@/kernel/uploads/upload-to-storage";
import { inUsersLanguage } from "./in-users-language";
import { blocksPath, collectionsPath, ideasPath, itemsPath, mediaPath, pagesPath } from "./site-queries";
import { SiteDesign, siteEventsPath, sitePath, sitesPath, SubmissionsExport, submissionsPath } from "./site-queries";
import { Site, SiteBlock, SiteCollection, SiteCollectionItem, SiteDomain, SiteEvent } from "./site-records";
import { SiteMedia, SitePage, ThemeTokens, type SiteThemeTokens } from "./site-records";

/** What a write sends, under the server's names. */
type Body = Record<string, unknown>;
/**
 * Only `data` is needed of an answer, so anything that resolves to an object with it will do.
 */
type Answer = Promise<{ data: unknown }>;

/**
 * Takes the request's promise, not its result, so that callers need no `await`. A rejected request
 * rejects here too.
 */
const one = async <Value>(of: Schema<Value>, answer: Answer) => readAnswer(of, await answer);
/**
 * For answers that are a page of records. Gives the rows alone; a caller that also needs the
 * page's `meta` must use `readPage` itself, as `reorderSiteEvents` does.
 */
const many = async <Value>(of: Schema<Value>, answer: Answer) => readPage(of, (await answer).data).rows;

const brandPath = (brandId: string) => `brands/${brandId}`;
/**
 * Ids are strings in the app and numbers in the request: ["12", "7"] becomes { order: [12, 7] }.
 * The ids must be numeric, since NaN would go out as null in JSON.
 */
const toOrder = (ids: string[]) => ({ order: ids.map(Number) });

/** A redirect that can't apply, because this page has the same address. */
const RedirectWarning = record({ from: text, page: text });
/**
 * Shares its name with the schema above, which TypeScript allows because types and values are kept
 * apart; one import brings both.
 */
export type RedirectWarning = Infer<typeof RedirectWarning>;
/**
 * A website as usual, plus the redirects that can't apply. Only `updateSite` reads its answer this
 * way.
 */
const SavedSite = record({ ...Site.fields, warnings: listOrNone(RedirectWarning) });
/**
 * Tells the two results of a pasted link apart by `kind`.
 */
const LinkedEvent = record({ kind: oneOf("attached", "external"), externalUrl: text });
/**
 * What a check of a domain finds, next to the domain itself. `ownershipVerified` may be missing,
 * so callers must tell undefined from false.
 */
const CheckedDomain = record({ domain: SiteDomain, secure: flag, ownershipVerified: optional(flag) });
/**
 * One shape for every kind of writing. In the first field, `text` is both the field's name and the
 * reader for it.
 */
const Written = record({ text, metaTitle: text, metaDescription: text });

/**
 * The writes of the website builder; `site-queries` holds its reads. The last argument of each is the attempt that
 * `useSiteWrite` gives, so that nothing is made twice.
 */
export const WebsiteBuilderService = {
  // The attempt is required here, and `inUsersLanguage` builds the request's options from it, so
  // that the website starts in the language its maker is using.
  createSite: (brandId: string, payload: Body, attempt: Attempt) =>
    one(Site, apiClient.post(sitesPath(brandId), payload, inUsersLanguage(attempt))),
  /** Adds the starter pages of the site's template. */
  scaffoldSite: (brandId: string, siteId: string, attempt?: ClientOptions) =>
    one(Site, apiClient.post(`${sitePath(brandId, siteId)}/scaffold`, {}, attempt)),
  // These may answer with nothing.
  publishSite: (brandId: string, siteId: string, attempt?: ClientOptions) =>
    apiClient.post(`${sitePath(brandId, siteId)}/publish`, {}, attempt),
  // Takes the website offline without asking; the question is put by `useSiteActions` before this
  // is called.
  unpublishSite: (brandId: string, siteId: string, attempt?: ClientOptions) =>
    apiClient.post(`${sitePath(brandId, siteId)}/unpublish`, {}, attempt),
  // Has no check of its own for a website that went online meanwhile. Callers compare first, as
  // `deleteSite` in `useSiteActions` does.
  deleteSite: (brandId: string, siteId: string, attempt?: ClientOptions) =>
    apiClient.delete(sitePath(brandId, siteId), attempt),
  /** The address at which the draft can be seen for a while. */
  previewSite: (brandId: string, siteId: string, attempt?: ClientOptions) =>
    one(record({ url: text }), apiClient.post(`${sitePath(brandId, siteId)}/preview`, {}, attempt)),
  // Gives the raw answer, so the new look reaches the screen by a refresh and not from this
  // result.
  applyBrandKit: (brandId: string, siteId: string, attempt?: ClientOptions) =>
    apiClient.post(`${sitePath(brandId, siteId)}/apply-brand-kit`, {}, attempt),
  // Sends a PATCH, so `body` should hold only what changes. The result can carry warnings even
  // though the save went through.
  updateSite: (brandId: string, siteId: string, body: Body, attempt?: ClientOptions) =>
    one(SavedSite, apiClient.patch(sitePath(brandId, siteId), body, attempt)),
  // The answer isn't read as a website. A caller has to fetch the restored state anew.
  restoreVersion: (brandId: string, siteId: string, versionId: string, attempt?: ClientOptions) =>
    apiClient.post(`${sitePath(brandId, siteId)}/versions/${versionId}/restore`, {}, attempt),

  // Wraps the tokens itself, so pass them bare; `{ tokens: … }` would be nested twice.
  updateSiteDesign: (brandId: string, siteId: string, tokens: Body, attempt?: ClientOptions) =>
    one(SiteDesign, apiClient.patch(`${sitePath(brandId, siteId)}/design`, { tokens }, attempt)),
  // Themes belong to the brand, not to one website, which is why no website id is asked for.
  createTheme: (brandId: string, name: string, tokens: SiteThemeTokens, attempt?: ClientOptions) =>
    apiClient.post(`${brandPath(brandId)}/site-themes`, { name, tokens }, attempt),
  deleteTheme: (brandId: string, themeId: string, attempt?: ClientOptions) =>
    apiClient.delete(`${brandPath(brandId)}/site-themes/${themeId}`, attempt),

  /** Orin's look for a logo (`logo_url`), a `description`, or both. */
  generateTheme: async (brandId: string, siteId: string, wish: Body, attempt?: ClientOptions) => {
    // Unlike saved themes, this is asked of one website. The answer wraps the tokens in a record,
    // and only they are handed back.
    const path = `${sitePath(brandId, siteId)}/design/generate`;
    return (await one(record({ tokens: ThemeTokens }), apiClient.post(path, wish, attempt))).tokens;
  },

  // Creating and updating a page give the page as the server has it, which may differ from what
  // was sent.
  createPage: (brandId: string, siteId: string, payload: Body, attempt?: ClientOptions) =>
    one(SitePage, apiClient.post(pagesPath(brandId, siteId), payload, attempt)),
  updatePage: (brandId: string, siteId: string, pageId: string, body: Body, attempt?: ClientOptions) =>
    one(SitePage, apiClient.patch(`${pagesPath(brandId, siteId)}/${pageId}`, body, attempt)),
  deletePage: (brandId: string, siteId: string, pageId: string, attempt?: ClientOptions) =>
    apiClient.delete(`${pagesPath(brandId, siteId)}/${pageId}`, attempt),
  // Expects the full order as ids, first to last, and gives the pages back as a list.
  reorderPages: (brandId: string, siteId: string, ids: string[], attempt?: ClientOptions) =>
    many(SitePage, apiClient.put(`${pagesPath(brandId, siteId)}/order`, toOrder(ids), attempt)),

  // Sections live under their page, so the page's id is needed here and in each method on blocks
  // below.
  createBlock: (brandId: string, siteId: string, pageId: string, payload: Body, attempt?: ClientOptions) =>
    one(SiteBlock, apiClient.post(blocksPath(brandId, siteId, pageId), payload, attempt)),
  /**
   * `content` holds only the changed keys, null for one that goes; `remove_settings` names settings that go. Gives the
   * section, if the answer does.
   */
  updateBlock: async (
    brandId: string,
    siteId: string,
    pageId: string,
    blockId: string,
    body: Body,
    attempt?: ClientOptions,
  ) =>
    readSaved(
      SiteBlock,
      await apiClient.patch(`${blocksPath(brandId, siteId, pageId)}/${blockId}`, body, attempt),
      undefined,
    ),
  // The page's id must be that of the page holding the section, since the address is built from
  // both.
  deleteBlock: (brandId: string, siteId: string, pageId: string, blockId: string, attempt?: ClientOptions) =>
    apiClient.delete(`${blocksPath(brandId, siteId, pageId)}/${blockId}`, attempt),
  /** Gives the sections in their new order, if the answer does. */
  async reorderBlocks(brandId: string, siteId: string, pageId: string, ids: string[], attempt?: ClientOptions) {
    // Awaited by itself so that a failed request still rejects. Putting it inside the `many` below
    // would let the `catch` hide that the order was never saved.
    const answer = await apiClient.put(`${blocksPath(brandId, siteId, pageId)}/order`, toOrder(ids), attempt);
    // `many` wants a promise, hence the wrapping. Just the reading may fail quietly here:
    // undefined means that the order was sent but the answer held no usable list.
    return many(SiteBlock, Promise.resolve(answer)).catch(() => undefined);
  },

  // Collections belong to the website as a whole, so no page id is involved.
  createCollection: (brandId: string, siteId: string, payload: Body, attempt?: ClientOptions) =>
    one(SiteCollection, apiClient.post(collectionsPath(brandId, siteId), payload, attempt)),
  updateCollection: (brandId: string, siteId: string, collectionId: string, payload: Body, attempt?: ClientOptions) =>
    one(SiteCollection, apiClient.patch(`${collectionsPath(brandId, siteId)}/${collectionId}`, payload, attempt)),
  deleteCollection: (brandId: string, siteId: string, collectionId: string, attempt?: ClientOptions) =>
    apiClient.delete(`${collectionsPath(brandId, siteId)}/${collectionId}`, attempt),
  // Reads the answer strictly, unlike `reorderBlocks`: an answer that can't be read as a page of
  // collections is a failure.
  reorderCollections: (brandId: string, siteId: string, ids: string[], attempt?: ClientOptions) =>
    many(SiteCollection, apiClient.put(`${collectionsPath(brandId, siteId)}/order`, toOrder(ids), attempt)),

  createCollectionItem: (
    brandId: string,
    siteId: string,
    collectionId: string,
    payload: Body,
    attempt?: ClientOptions,
  ) => one(SiteCollectionItem, apiClient.post(itemsPath(brandId, siteId, collectionId), payload, attempt)),
  // An existing item is addressed by its own id under the website. Only creating and ordering
  // items go through the collection's path.
  updateCollectionItem: (brandId: string, siteId: string, itemId: string, body: Body, attempt?: ClientOptions) =>
    one(SiteCollectionItem, apiClient.patch(`${sitePath(brandId, siteId)}/items/${itemId}`, body, attempt)),
  deleteCollectionItem: (brandId: string, siteId: string, itemId: string, attempt?: ClientOptions) =>
    apiClient.delete(`${sitePath(brandId, siteId)}/items/${itemId}`, attempt),
  // The order counts within one collection, so the ids must all be items of `collectionId`.
  reorderCollectionItems: (
    brandId: string,
    siteId: string,
    collectionId: string,
    ids: string[],
    attempt?: ClientOptions,
  ) =>
    many(SiteCollectionItem, apiClient.put(`${itemsPath(brandId, siteId, collectionId)}/order`, toOrder(ids), attempt)),

  // Works in two steps: the file goes to storage, then its address is registered as media of the
  // website. If the upload fails, no record is made.
  async uploadMedia(brandId: string, siteId: string, file: File, meta: Body = {}, attempt?: ClientOptions) {
    // The attempt isn't passed to the upload; it covers only the request that registers the file.
    const url = await uploadToStorage(file);
    // `meta` comes first, so it can't override the address, name or type taken from the file
    // itself.
    const body = { ...meta, url, file_name: file.name, content_type: file.type };
    return one(SiteMedia, apiClient.post(mediaPath(brandId, siteId), body, attempt));
  },
  // Changes only the record; the stored file keeps its address unless the payload says otherwise.
  updateMedia: (brandId: string, siteId: string, mediaId: string, payload: Body, attempt?: ClientOptions) =>
    one(SiteMedia, apiClient.patch(`${mediaPath(brandId, siteId)}/${mediaId}`, payload, attempt)),
  deleteMedia: (brandId: string, siteId: string, mediaId: string, attempt?: ClientOptions) =>
    apiClient.delete(`${mediaPath(brandId, siteId)}/${mediaId}`, attempt),

  attachEvent: (brandId: string, siteId: string, payload: Body, attempt?: ClientOptions) =>
    one(SiteEvent, apiClient.post(siteEventsPath(brandId, siteId), payload, attempt)),
  /** Lists the brand's event that the link sells; a link to tickets sold elsewhere comes back as "external". */
  addEventFromLink: (brandId: string, siteId: string, link: string, attempt?: ClientOptions) =>
    one(LinkedEvent, apiClient.post(`${siteEventsPath(brandId, siteId)}/from-link`, { url: link }, attempt)),
  // The event is named by its shop product id, as in `moveSiteEvent`, and not by an id of its own
  // on the website.
  detachEvent: (brandId: string, siteId: string, shopProductId: string, attempt?: ClientOptions) =>
    apiClient.delete(`${siteEventsPath(brandId, siteId)}/${shopProductId}`, attempt),
  // Saves the order against the version the caller last saw, and gives the new one back. Keep
  // `lockVersion` for the next call, or that call would compare with an old state.
  async reorderSiteEvents(
    brandId: string,
    siteId: string,
    ids: string[],
    expectedVersion: number | null,
    attempt?: ClientOptions,
  ) {
    // Compared with null and not by truthiness, so version 0 is still sent. With null the key is
    // left out altogether, and no version is named.
    const body = { ...toOrder(ids), ...(expectedVersion !== null && { expected_version: expectedVersion }) };
    const { data } = await apiClient.put(`${siteEventsPath(brandId, siteId)}/order`, body, attempt);
    // Reads the page directly because the version stands in `meta`, beside the rows. `readAnswer`
    // looks under `data`, hence the wrapping further down.
    const { rows, meta } = readPage(SiteEvent, data);
    return {
      items: rows,
      lockVersion: readAnswer(record({ lockVersion: optional(number) }), { data: meta }).lockVersion,
    };
  },
  /** Gives the place, from 0, at which the event has landed. */
  moveSiteEvent: async (
    brandId: string,
    siteId: string,
    shopProductId: string,
    position: number,
    attempt?: ClientOptions,
  ) => {
    // A move sends one position instead of the whole order. The result is the server's position,
    // so use that and not the one asked for.
    const path = `${siteEventsPath(brandId, siteId)}/${shopProductId}/position`;
    return (await one(record({ position: number }), apiClient.put(path, { position }, attempt))).position;
  },

  /** Without a label the server picks one. */
  provisionSubdomain: (brandId: string, siteId: string, label?: string, attempt?: ClientOptions) =>
    one(SiteDomain, apiClient.post(`${sitePath(brandId, siteId)}/domains`, label ? { label } : {}, attempt)),
  // The answer is a list of domains, not the one that was chosen, so callers can replace all they
  // show.
  setPrimaryDomain: (brandId: string, siteId: string, domainId: string, attempt?: ClientOptions) =>
    many(SiteDomain, apiClient.post(`${sitePath(brandId, siteId)}/domains/${domainId}/primary`, {}, attempt)),
  // Adds the domain without checking it; `verifyCustomDomain` is a separate step that needs the id
  // given back here.
  addCustomDomain: (brandId: string, siteId: string, hostname: string, attempt?: ClientOptions) =>
    one(SiteDomain, apiClient.post(`${sitePath(brandId, siteId)}/domains/custom`, { hostname }, attempt)),
  // Resolving doesn't mean that the domain passed. The caller must look at `secure` and
  // `ownershipVerified`.
  verifyCustomDomain: (brandId: string, siteId: string, domainId: string, attempt?: ClientOptions) =>
    one(CheckedDomain, apiClient.post(`${sitePath(brandId, siteId)}/domains/${domainId}/verify`, {}, attempt)),
  deleteCustomDomain: (brandId: string, siteId: string, domainId: string, attempt?: ClientOptions) =>
    apiClient.delete(`${sitePath(brandId, siteId)}/domains/${domainId}`, attempt),

  // Gives the raw answer, as nothing but the status is changed.
  updateSubmissionStatus: (
    brandId: string,
    siteId: string,
    submissionId: string,
    status: string,
    attempt?: ClientOptions,
  ) => apiClient.patch(`${submissionsPath(brandId, siteId)}/${submissionId}`, { status }, attempt),

  /** Begins to make a file of replies. */
  startSubmissionsExport: (brandId: string, siteId: string, replies: Body, attempt?: ClientOptions) =>
    one(SubmissionsExport, apiClient.post(`${submissionsPath(brandId, siteId)}/exports`, replies, attempt)),
  // Call this with the id that `startSubmissionsExport` gave, once the file is made. The body
  // arrives as a Blob and isn't read through a schema.
  downloadSubmissionsExport: (brandId: string, siteId: string, exportId: string) =>
    apiClient.get<Blob>(`${submissionsPath(brandId, siteId)}/exports/${exportId}/file`, { responseType: "blob" }),

  /** Lets Orin look for ideas, or write the texts that pages are missing. */
  askForIdeas: (brandId: string, siteId: string, task: "check" | "fill", attempt?: ClientOptions) =>
    apiClient.post(`${ideasPath(brandId, siteId)}/${task}`, {}, attempt),
  /** `texts` replace Orin's own, by the keys of the idea's preview. */
  applyIdea: (brandId: string, siteId: string, ideaId: string, texts: Body, attempt?: ClientOptions) =>
    apiClient.post(`${ideasPath(brandId, siteId)}/${ideaId}/apply`, { texts }, attempt),
  // The decision becomes the last part of the address, so these words must match the server's
  // routes exactly.
  decideIdea: (
    brandId: string,
    siteId: string,
    ideaId: string,
    decision: "dismiss" | "undo" | "restore",
    attempt?: ClientOptions,
  ) => apiClient.post(`${ideasPath(brandId, siteId)}/${ideaId}/${decision}`, {}, attempt),

  // `write` is declared below this object. That works because it is looked up when a method is
  // called, by which time the module has been evaluated.
  writeSectionCopy: (brandId: string, brief: string, siteId: string) => write(brandId, "section", { brief }, siteId),
  writeSeo: (brandId: string, about: string, siteId: string) => write(brandId, "seo", { about }, siteId),
  // Takes `siteId` out of the request, since `write` adds it as the number `site_id`; otherwise it
  // would be sent twice under two names.
  writeBio: (brandId: string, { siteId, ...request }: { subject: string; kind: string; siteId: string }) =>
    write(brandId, "bio", request, siteId),
  // Spells the fields out because `imageUrl` has to be renamed for the server.
  writeAltText: (
    brandId: string,
    { imageUrl, description, siteId }: { imageUrl: string; description: string; siteId: string },
  ) => write(brandId, "alt-text", { image_url: imageUrl, description }, siteId),
  // `style` and `instruction` are both optional; one that is undefined is dropped when the body is
  // turned into JSON.
  rewriteText: (
    brandId: string,
    { siteId, ...request }: { text: string; style?: string; instruction?: string; siteId: string },
  ) => write(brandId, "rewrite", request, siteId),
};

/** Orin's help with a text. `writeSeo` gives a title and a description, the others one text. */
const write = (brandId: string, kind: string, request: Body, siteId: string) =>
  one(Written, apiClient.post(`${brandPath(brandId)}/site-writing/${kind}`, { ...request, site_id: Number(siteId) }));
