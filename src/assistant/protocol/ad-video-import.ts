// Brings an advertising video and its opening image into a campaign: the API signs a storage form for each, and is
// told when both have arrived.
import { isFilledText, isRecord } from "./outside-value";
import type { AgentToolResult, PlainRecord } from "./run-records";
import { parseServiceAddress, type AddressRules } from "./service-address";

export const MIB = 1024 * 1024;

/**
 * Keyed by lower-case extension, with the type that is announced to the API and required in the
 * signed form. `largest` is inclusive, so a clip may have exactly 268,435,456 bytes.
 */
export const IMPORT_FILES = {
  clip: {
    largest: 256 * MIB,
    types: new Map([
      ["mp4", "video/mp4"],
      ["mov", "video/quicktime"],
      ["webm", "video/webm"],
    ]),
  },
  thumbnail: {
    largest: 16 * MIB,
    types: new Map([
      ["png", "image/png"],
      ["jpg", "image/jpeg"],
      ["jpeg", "image/jpeg"],
      ["webp", "image/webp"],
      ["gif", "image/gif"],
    ]),
  },
};
export type ImportFileKind = keyof typeof IMPORT_FILES;

/**
 * Other names under which a file's type may be declared, each mapped to the one used above.
 */
const STANDARD_TYPES = new Map([
  ["image/jpg", "image/jpeg"],
  ["image/pjpeg", "image/jpeg"],
  ["video/x-quicktime", "video/quicktime"],
  ["video/x-m4v", "video/mp4"],
]);

/**
 * The only fields that `reviewOf` lets through to the tool's result. The upload forms are left out
 * by not being listed.
 */
const REVIEW_FIELDS = [
  "id",
  "draft_ad_id",
  "campaign_id",
  "revision",
  "generation",
  "state",
  "asset_digest",
  "idempotency_key",
  "source_receipt_id",
  "can_complete",
  "can_prepare",
  "can_check",
  "can_launch",
];

/** One text for every failure, so that nothing of the signed forms or the session reaches the model. */
export const IMPORT_FAILED =
  "The video could not be imported. Check the campaign and the two files, then try again with the same idempotency key.";

export interface PickedFile {
  name: string;
  type: string;
  size: number;
  bytes: Blob;
}

interface FileDescription {
  filename: string;
  size_bytes: number;
  mime_type: string;
}

export interface ImportConnection extends AddressRules {
  /** Posts JSON to a path of the API and answers the parsed answer. */
  post: (path: string, body: PlainRecord) => Promise<unknown>;
  /** Reaches the storage, without the user's session. */
  fetch: (url: string, init: RequestInit) => Promise<Response>;
}

/** Never fails. An import that has its files already is reported as it stands. */
export async function importAdVideo(
  input: PlainRecord,
  files: Record<ImportFileKind, PickedFile>,
  connection: ImportConnection,
  signal: AbortSignal,
): Promise<AgentToolResult> {
  // These values come from the tool's input unchecked. The first three are checked below; the two
  // optional ones are passed on as given, and left out when undefined.
  const { campaign_id, copy_source_ad_id, idempotency_key, target_ad_id, landing_page_id } = input;

  async function postForRecord(path: string, body: PlainRecord): Promise<PlainRecord> {
    // `post` takes no signal, so an abort can't stop a request under way; it stops the next one
    // here.
    signal.throwIfAborted();
    const answer = await connection.post(path, body);
    const record = isRecord(answer) ? answer.data : undefined;
    // An answer counts only if it carries the caller's own idempotency key, so a record of another
    // import is never uploaded to or completed.
    demand(isRecord(record) && isId(record.id) && isId(record.revision) && record.idempotency_key === idempotency_key);
    return record;
  }

  try {
    demand(isId(campaign_id) && isId(copy_source_ad_id) && isFilledText(idempotency_key));
    let record = await postForRecord(`/admin/meta-ads/campaigns/${campaign_id}/video-imports`, {
      copy_source_ad_id,
      idempotency_key,
      clip: checkPickedFile(files.clip, "clip"),
      thumbnail: checkPickedFile(files.thumbnail, "thumbnail"),
      ...(target_ad_id !== undefined && { target_ad_id }),
      ...(landing_page_id !== undefined && { landing_page_id }),
    });
    // In any other state the uploads and the completion are skipped, so repeating a call with the
    // same key can report an import that already has its files.
    if (record.state === "receiving") {
      // Both forms are checked before a byte leaves.
      const uploads = [
        uploadOf(record, "clip", files.clip, connection),
        uploadOf(record, "thumbnail", files.thumbnail, connection),
      ];
      // One after the other, clip first. If the clip is refused, the thumbnail isn't sent and the
      // import isn't completed.
      for (const { action, body } of uploads) {
        signal.throwIfAborted();
        // The cookies stay behind, and a redirect counts as a failure, because only the address in
        // the form has been checked.
        const options = { method: "POST", body, credentials: "omit", redirect: "error", signal } as const;
        demand((await connection.fetch(action, options)).ok);
      }
      // Names the revision that the first answer gave, so the completion refers to the record as
      // it was when the forms were checked.
      const completion = { expected_revision: record.revision, idempotency_key };
      record = await postForRecord(`/admin/meta-ads/video-imports/${record.id}/complete`, completion);
    }
    signal.throwIfAborted();
    return { ok: true, data: { video_review: reviewOf(record) } };
  } catch {
    // Whatever was thrown, an abort included, is dropped here in favour of the one fixed text.
    return { ok: false, error: IMPORT_FAILED };
  }
}

/**
 * "Clip.final.MP4" gives "mp4". A name without a dot, or with nothing after the last one, gives
 * the empty string, which no type map contains.
 */
export const extensionOf = (name: string): string => /\.([^.]*)$/.exec(name)?.[1]?.toLowerCase() ?? "";

/**
 * The extension decides the type, and the declared type may only agree or be silent. "a.jpg"
 * declared as "image/pjpeg" passes as "image/jpeg"; declared as "image/png" it fails.
 */
export function checkPickedFile({ name, type, size, bytes }: PickedFile, kind: ImportFileKind): FileDescription {
  const { types, largest } = IMPORT_FILES[kind];
  const expected = types.get(extensionOf(name));
  const declared = type.trim().toLowerCase();
  demand(expected !== undefined);
  demand(["", "application/octet-stream", expected].includes(STANDARD_TYPES.get(declared) ?? declared));
  // `isId` also rules out an empty file, since it wants a whole number above zero. The stated size
  // must be that of the bytes that will be sent.
  demand(isId(size) && size <= largest && size === bytes.size);
  return { filename: name, size_bytes: size, mime_type: expected };
}

function uploadOf(record: PlainRecord, kind: ImportFileKind, file: PickedFile, rules: AddressRules) {
  const { filename, size_bytes, mime_type } = checkPickedFile(file, kind);
  // The record has to describe the very file at hand. A repeated call with the same key but
  // another file stops here, before anything is uploaded.
  demand(
    record[`${kind}_filename`] === filename &&
      record[`original_${kind}_size_bytes`] === size_bytes &&
      record[`original_${kind}_mime_type`] === mime_type,
  );
  const form = isRecord(record.upload_forms) ? record.upload_forms[kind] : undefined;
  demand(isRecord(form) && isRecord(form.fields) && isRecord(form.attributes));
  const { action } = form.attributes;
  demand(typeof action === "string");
  demand(isValidUploadForm(action, form.fields, mime_type, record.upload_destination, kind, rules));

  const body = new FormData();
  // The signed fields go in before the file, since storage services that take such forms commonly
  // ignore what follows it.
  for (const [name, value] of Object.entries(form.fields)) {
    demand(typeof value === "string");
    body.append(name, value);
  }
  // Wrapped anew so that the part carries the checked type, whatever type the picked blob had.
  body.append("file", new Blob([file.bytes], { type: mime_type }), filename);
  return { action, body };
}

/** Whether a signed form puts a file of this kind and type into the import's own place, and nowhere else. */
function isValidUploadForm(
  action: string,
  fields: PlainRecord,
  contentType: string,
  destination: unknown,
  kind: ImportFileKind,
  rules: AddressRules,
): boolean {
  if (!isRecord(destination)) return false;
  const { key_prefix: prefix, path } = destination;
  const origin = parseServiceAddress(destination.origin, rules);
  const target = parseServiceAddress(action, rules);
  // The destination must be a bare origin, and the form must post to that origin and exactly that
  // path. For the prefix "meta-acquisition/video-staging/1/2/3/", a clip's key is that prefix, 32
  // hex digits and "-clip". The prefix is tested first, and the characters it may then contain
  // have no special meaning in the pattern built from it.
  return (
    origin?.pathname === "/" &&
    target?.origin === origin.origin &&
    target.pathname === path &&
    typeof prefix === "string" &&
    /^meta-acquisition\/video-staging\/([1-9]\d*\/){3}$/.test(prefix) &&
    fields["Content-Type"] === contentType &&
    typeof fields.key === "string" &&
    new RegExp(`^${prefix}[0-9a-f]{32}-${kind}$`).test(fields.key)
  );
}

function reviewOf(record: PlainRecord): PlainRecord {
  const isPlain = (value: unknown) => value === null || ["string", "number", "boolean"].includes(typeof value);
  // A listed field that is missing, or that holds a list or an object, is left out rather than
  // failing the import. `null` is kept.
  return Object.fromEntries(REVIEW_FIELDS.filter((name) => isPlain(record[name])).map((name) => [name, record[name]]));
}

/**
 * Serves for ids, revisions and file sizes alike. Text such as "12" is refused, as are zero,
 * fractions and numbers too large to be exact.
 */
const isId = (value: unknown): value is number => typeof value === "number" && Number.isSafeInteger(value) && value > 0;

function demand(condition: boolean): asserts condition {
  if (!condition) throw new Error(IMPORT_FAILED);
}
