// Advertising videos on their way into a campaign: announced, posted to the storage with signed forms, then completed.
import { createHash, randomBytes } from "node:crypto";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { table } from "../table.ts";

/**
 * Serves both as the action of the upload forms and as the route that receives them, so the two
 * must stay the same path.
 */
const STORAGE = "/_outside/video-staging";
const KINDS = ["clip", "thumbnail"] as const;
type Kind = (typeof KINDS)[number];

interface AnnouncedFile {
  filename: string;
  size_bytes: number;
  mime_type: string;
}

/**
 * An import starts as "receiving" at revision 1 and becomes "ready" at revision 2 when it is
 * completed. Nothing here moves it back.
 */
interface ImportRow {
  id: string;
  userId: string;
  campaignId: number;
  idempotencyKey: string;
  revision: number;
  state: "receiving" | "ready";
  /** A file has its digest once it has arrived. */
  files: Record<Kind, AnnouncedFile & { token: string; digest?: string }>;
}

/**
 * Import 3 of campaign 12 gets "meta-acquisition/video-staging/1/12/3/".
 */
const prefixOf = (row: ImportRow) => `meta-acquisition/video-staging/1/${row.campaignId}/${row.id}/`;
/**
 * The storage route looks up no user, so this key alone tells it which import and which of the two
 * files an upload belongs to.
 */
const keyOf = (row: ImportRow, kind: Kind) => `${prefixOf(row)}${row.files[kind].token}-${kind}`;
/**
 * Sixteen random bytes give a token of 32 hex characters. It is made once, at the announcement,
 * and kept in the row, so later answers repeat the same upload key.
 */
const staged = (file: AnnouncedFile) => ({ ...file, token: randomBytes(16).toString("hex") });

/**
 * Upload forms and their destination appear only while files are awaited. Once the import is ready
 * they are left out, and the draft ad id, taken from the import's own id, and the clip's digest
 * are filled in.
 */
function toRecord(row: ImportRow, origin: string) {
  const { clip, thumbnail } = row.files;
  const isReady = row.state === "ready";
  const formOf = (kind: Kind) => ({
    attributes: { action: origin + STORAGE },
    fields: { key: keyOf(row, kind), "Content-Type": row.files[kind].mime_type },
  });
  return {
    id: Number(row.id),
    campaign_id: row.campaignId,
    draft_ad_id: isReady ? Number(row.id) : null,
    revision: row.revision,
    generation: 1,
    state: row.state,
    idempotency_key: row.idempotencyKey,
    asset_digest: isReady ? clip.digest : null,
    can_complete: !isReady,
    can_prepare: isReady,
    can_check: false,
    can_launch: false,
    clip_filename: clip.filename,
    original_clip_size_bytes: clip.size_bytes,
    original_clip_mime_type: clip.mime_type,
    thumbnail_filename: thumbnail.filename,
    original_thumbnail_size_bytes: thumbnail.size_bytes,
    original_thumbnail_mime_type: thumbnail.mime_type,
    ...(!isReady && {
      upload_forms: { clip: formOf("clip"), thumbnail: formOf("thumbnail") },
      upload_destination: { origin, key_prefix: prefixOf(row), path: STORAGE },
    }),
  };
}

const imports = table<ImportRow>();

export function addAdVideoImportRoutes({ app, world }: Api): void {
  app.post("/api/admin/meta-ads/campaigns/:id{[1-9][0-9]*}/video-imports", async (c) => {
    const { id: userId } = userOf(c, world);
    const campaignId = Number(c.req.param("id"));
    const body = await readAttributes<Partial<Record<Kind, AnnouncedFile>> & { idempotency_key?: string }>(c);
    const { clip, thumbnail, idempotency_key: idempotencyKey } = body;
    if (!clip || !thumbnail || !idempotencyKey) throw new Refusal(422, "An import needs two files and a key");
    // A repeated request with the same user and key gets the first import back. The files staged
    // on the next line are then dropped, so the keys already handed out keep working.
    const [known] = imports(world).all((row) => row.userId === userId && row.idempotencyKey === idempotencyKey);
    const files = { clip: staged(clip), thumbnail: staged(thumbnail) };
    const row =
      known ?? imports(world).create({ userId, campaignId, idempotencyKey, revision: 1, state: "receiving", files });
    return c.json({ data: toRecord(row, new URL(c.req.url).origin) });
  });

  app.post(STORAGE, async (c) => {
    const { key, file } = await c.req.parseBody();
    // Only imports that are still receiving are searched, so a key stops matching as soon as its
    // import is completed.
    const [expected] = imports(world)
      .all((row) => row.state === "receiving")
      .flatMap((row) => KINDS.filter((kind) => keyOf(row, kind) === key).map((kind) => row.files[kind]));
    // An unknown key, a plain text field in place of a file and a size that differs from the
    // announced bytes all get the same 403.
    if (!expected || !(file instanceof File) || file.size !== expected.size_bytes) return c.text("AccessDenied", 403);
    // The digest goes into the import's own file entry, where the completion route looks for it.
    // Uploading again before completion replaces it.
    expected.digest = createHash("sha256")
      .update(new Uint8Array(await file.arrayBuffer()))
      .digest("hex");
    return c.body(null, 204);
  });

  app.post("/api/admin/meta-ads/video-imports/:id/complete", async (c) => {
    const user = userOf(c, world);
    const row = imports(world).find(c.req.param("id"));
    // A missing row gives undefined here, which equals no user's id, so an unknown import and
    // another user's import are answered alike.
    if (row?.userId !== user.id) throw new Refusal(404, "There is no such import");
    const { expected_revision, idempotency_key } = await readAttributes(c);
    // The caller must name the revision it last saw. After completion the row is at 2, so a repeat
    // that still sends 1 gets a 409.
    if (expected_revision !== row.revision || idempotency_key !== row.idempotencyKey)
      throw new Refusal(409, "The import has changed");
    if (KINDS.some((kind) => !row.files[kind].digest)) throw new Refusal(422, "A file has not arrived yet");
    imports(world).change(row.id, { state: "ready", revision: row.revision + 1 });
    return c.json({ data: toRecord(row, new URL(c.req.url).origin) });
  });
}
