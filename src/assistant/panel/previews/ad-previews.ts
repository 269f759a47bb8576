// A tool's result only names a creative. What is shown is read afresh, and only while it is still the one named.
import { readList, readRecord } from "@/kernel/api/loose-values";
import type { EntryOf } from "../../conversation/log-entry";
import { addressRules } from "../../conversation/page-context";
import { isFilledText } from "../../protocol/outside-value";
import type { PlainRecord } from "../../protocol/run-records";

/**
 * Both the complete set that a creative needs and the order in which its images are shown.
 */
const FORMATS = ["square", "feed_portrait", "story"];
const COPY_FIELDS = ["primary_text", "headline", "link_description", "call_to_action"] as const;

/**
 * Thrown by `insist` for every mismatch or malformed field, which lets `AdPreview` tell a changed
 * creative from a failed request.
 */
export class PreviewChangedError extends Error {}

export interface PreviewImage {
  format: string;
  sha256: string;
  previewUrl: string;
}

export interface DraftReview {
  status: string;
  copy: Record<(typeof COPY_FIELDS)[number], string>;
  destinationUrl: string;
}

export interface PreviewSource {
  name: "visual-preview" | "saved-image" | "saved-image-draft";
  identity: Identity;
  path: string;
  /** Fails with `PreviewChangedError`. */
  read: (data: PlainRecord, identity: Identity) => { images: PreviewImage[]; review?: DraftReview };
}

type Identity = Record<string, string>;

/**
 * One to 18 digits without a leading zero: "42" passes, "0" and "042" don't. Only values of this
 * form are put into the request paths.
 */
const ID = /^[1-9]\d{0,17}$/;
const KEY = /^[\w.-]{1,100}$/;
const DIGEST = /^[\da-f]{64}$/i;
const CONCEPT = { experiment_id: ID, campaign_id: ID, concept_key: KEY };

/**
 * Makes the number 12 and the text "12" compare as equal. Any other type becomes the empty text,
 * which none of the patterns accepts.
 */
const textOf = (value: unknown) => (typeof value === "string" || typeof value === "number" ? String(value) : "");

/**
 * All or nothing: one missing or malformed field gives `undefined`. Otherwise the identity holds
 * exactly the checked fields, as text, and nothing else of what the tool returned.
 */
function identityOf(given: unknown, checks: Record<string, RegExp>): Identity | undefined {
  const fields = Object.keys(checks).map((field) => [field, textOf(readRecord(given)[field])] as const);
  return fields.every(([field, value]) => checks[field]?.test(value)) ? Object.fromEntries(fields) : undefined;
}

export function previewSourceOf({ status, toolName, data }: EntryOf<"tool">): PreviewSource | undefined {
  if (status !== "ok" || !data) return undefined;
  if (toolName === "get_meta_acquisition_saved_image_draft") {
    const identity = identityOf(data.draft_review_preview, {
      ad_id: ID,
      campaign_id: ID,
      creative_fingerprint: DIGEST,
    });
    // Built before the identity is known to exist. Without one the path is meaningless, but the
    // next line then returns `undefined` and drops it.
    const path = `admin/meta-ads/campaigns/${identity?.campaign_id}/ads/${identity?.ad_id}/reused-image-review`;
    return identity && { name: "saved-image-draft", identity, path, read: readSavedImageDraftReview };
  }
  const isSaved = toolName === "get_meta_acquisition_saved_image";
  // Any tool other than the two saved-image ones may carry a `visual_preview`. A result without
  // one yields no source.
  const given = isSaved ? data.image_preview : data.visual_preview;
  const identity = given
    ? identityOf(given, { ...CONCEPT, [isSaved ? "asset_key" : "visual_key"]: KEY, source_sha256: DIGEST })
    : undefined;
  if (!identity) return undefined;
  const path = `admin/meta-ads/experiments/${identity.experiment_id}`;
  return isSaved
    ? { name: "saved-image", identity, path, read: readSavedImage }
    : { name: "visual-preview", identity, path, read: readVisualPreviewImages };
}

function insist(condition: unknown): asserts condition {
  if (!condition) throw new PreviewChangedError();
}

const allWith = (list: unknown, field: string, value: unknown) =>
  readList(list)
    .map(readRecord)
    .filter((item) => item[field] === value);

/**
 * Neither none nor several will do: with two matches it would be unclear which one the tool's
 * result meant.
 */
function only([item, ...others]: PlainRecord[]): PlainRecord {
  insist(item && !others.length);
  return item;
}

function secureAddress(text: unknown): string {
  insist(typeof text === "string" && URL.canParse(text));
  const { protocol, hostname, username, password } = new URL(text);
  // Plain http passes only for the loopback hosts, and only where the address rules allow it. User
  // names and passwords in an address are refused with either protocol.
  const isLocal =
    protocol === "http:" && ["127.0.0.1", "localhost"].includes(hostname) && addressRules().allowsLoopback;
  insist((protocol === "https:" || isLocal) && !username && !password);
  return text;
}

function readPlacementImage({ format: given, sha256, preview_url }: PlainRecord): PreviewImage {
  // A missing format counts as "square", which matters for a single saved image. In
  // `oneOfEachFormat` the format has already been matched literally.
  const format = FORMATS.find((known) => known === (given ?? "square"));
  insist(format && typeof sha256 === "string" && DIGEST.test(sha256));
  return { format, sha256, previewUrl: secureAddress(preview_url) };
}

function oneOfEachFormat(placements: unknown[]): PreviewImage[] {
  // The count and the lookup work together. Square, square and story number three, but fail
  // because "square" matches twice and "feed_portrait" not at all; a fourth placement of an
  // unknown format fails on the count.
  insist(placements.length === FORMATS.length);
  return FORMATS.map((format) => readPlacementImage(only(allWith(placements, "format", format))));
}

function conceptOf(experiment: PlainRecord, identity: Identity): PlainRecord {
  insist(textOf(experiment.id) === identity.experiment_id && textOf(experiment.campaign_id) === identity.campaign_id);
  return only(allWith(experiment.concepts, "key", identity.concept_key));
}

function readVisualPreviewImages(experiment: PlainRecord, identity: Identity) {
  const concept = conceptOf(experiment, identity);
  const ofVisual = (list: unknown) => allWith(list, "visual_key", identity.visual_key);
  // The key alone isn't enough: the same `visual_key` with another source digest means that the
  // image behind it was replaced.
  insist(only(ofVisual(concept.reusable_visuals)).source_sha256 === identity.source_sha256);
  const assets = ofVisual(concept.assets);
  // With fewer than three assets, the whole set comes from `saved_assets`. The two lists are never
  // mixed, so two assets and one saved asset don't make a set.
  return { images: oneOfEachFormat(assets.length < FORMATS.length ? ofVisual(concept.saved_assets) : assets) };
}

function readSavedImage(experiment: PlainRecord, identity: Identity) {
  const concept = conceptOf(experiment, identity);
  insist(
    only(allWith(concept.reusable_images, "asset_key", identity.asset_key)).source_sha256 === identity.source_sha256,
  );
  const assets = allWith(concept.assets, "key", identity.asset_key);
  // The saved list is consulted only when `assets` has no entry with this key. Two entries in the
  // chosen list still fail in `only`.
  return {
    images: [
      readPlacementImage(only(assets.length ? assets : allWith(concept.saved_assets, "key", identity.asset_key))),
    ],
  };
}

function readSavedImageDraftReview(draft: PlainRecord, identity: Identity) {
  const [{ status }, copy] = [draft, readRecord(draft.copy)];
  // The draft must repeat every field of the identity, the fingerprint included, so a draft edited
  // since the tool's result is reported as changed if its fingerprint differs.
  insist(Object.entries(identity).every(([field, value]) => textOf(draft[field]) === value));
  insist(isFilledText(status) && COPY_FIELDS.every((field) => typeof copy[field] === "string"));
  return {
    images: oneOfEachFormat(readList(draft.placements)),
    review: { status, copy: copy as DraftReview["copy"], destinationUrl: secureAddress(draft.destination_url) },
  };
}
