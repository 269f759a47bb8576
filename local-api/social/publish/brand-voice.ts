/*
 * Keeps descriptions of how a brand sounds in its posts, and serves the routes to list, write,
 * generate and activate them. A voice starts as a draft, whether it is written by hand or
 * generated, and the activate action puts it in use. Activating one archives the voice that was in
 * use for the same brand and account. Generating needs published posts to draw on, but takes only
 * the sample captions and their count from them; the summary and tone are fixed texts.
 */
import { Refusal, readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { addResource } from "../../resource.ts";
import { brandFor, userFor } from "../../rights.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { accounts } from "../network/accounts.ts";
import { posts } from "../network/posts.ts";

interface VoiceRow {
  id: string;
  brandId: string;
  /**
   * Null for the voice that serves all accounts of the brand.
   */
  account_id: number | null;
  status: "draft" | "active" | "archived";
  source: "generated" | "manual";
  label: string;
  summary: string;
  tone_of_voice: string;
  emoji_style: string;
  hashtag_style: string;
  vocabulary: { preferred: string[]; avoid: string[] };
  sample_captions: string[];
  /**
   * How many published posts were read, which can be more than the three captions kept as samples.
   */
  derived_from_count: number;
  generated_at: string | null;
  activated_at: string | null;
  created_by_customer_id: number | null;
  edited_by_customer_id: number | null;
  created_at: string;
  updated_at: string;
}

/**
 * Used twice: as the defaults in newVoice and as the fields of the resource. The status isn't
 * among them, as activation has its own action.
 */
const FIELDS = {
  account_id: null,
  label: "",
  summary: "",
  tone_of_voice: "",
  emoji_style: "",
  hashtag_style: "",
  vocabulary: { preferred: [], avoid: [] },
  sample_captions: [],
} satisfies Partial<VoiceRow>;

/**
 * Gives a complete manual draft without an id. The seed, the generate route and onCreate each
 * spread it first and put their own values over it.
 */
const newVoice = (world: World, brandId: string, userId: string | null): Omit<VoiceRow, "id"> => {
  const at = toApiTime(world.now());
  const by = { created_by_customer_id: userId ? Number(userId) : null, edited_by_customer_id: null };
  const none = { derived_from_count: 0, generated_at: null, activated_at: null };
  return { ...FIELDS, brandId, status: "draft", source: "manual", ...none, ...by, created_at: at, updated_at: at };
};

/**
 * Brand 10 starts with one voice in use for all its accounts. It has no creator, hence the null.
 */
const voices = table<VoiceRow>((world) => [
  {
    id: "1",
    ...newVoice(world, "10", null),
    status: "active",
    label: "Lantern Hall",
    summary: "A neighbour who knows every corner of the house and is glad that you came.",
    tone_of_voice: "Warm, direct and a little dry",
    emoji_style: "At most one, never in replies",
    hashtag_style: "None",
    vocabulary: { preferred: ["evening", "the house"], avoid: ["unmissable", "guys"] },
    sample_captions: ["Sound check at half past four. This is what an empty hall sounds like."],
    activated_at: toApiTime(world.startedAt),
  },
]);

/** One voice is in use for all accounts, and one for each that has its own. */
function activate(world: World, row: VoiceRow): Partial<VoiceRow> {
  // Null equals null here, so a voice for all accounts replaces only another such voice, and the
  // voices of single accounts stay active.
  for (const other of voices(world).all(
    ({ brandId, account_id }) => brandId === row.brandId && account_id === row.account_id,
  ))
    if (other !== row && other.status === "active") other.status = "archived";
  // The other rows are changed directly, but the changes to this row are returned for the caller
  // to apply. Activating a voice that is already active just gives it a new activated_at.
  return { status: "active", activated_at: toApiTime(world.now()) };
}

export function addBrandVoice(api: Api): void {
  const { app, world } = api;
  const path = "brand/:brandId/social/brand-voice";
  // A voice for all accounts has no platform of its own and is shown as instagram.
  const show = ({ id, brandId: _brand, ...row }: VoiceRow) => ({
    ...row,
    id: Number(id),
    platform: accounts(world).find(row.account_id ?? undefined)?.platform ?? "instagram",
  });

  app.post(`/api/${path}/generate`, async (c) => {
    const brand = brandFor(c, "brand.social.publish");
    const { account_id = null } = await readAttributes<{ account_id?: number | null }>(c);
    // Without an account_id, the published posts of all the brand's accounts count.
    const read = posts(world).all(
      (post) =>
        post.brandId === brand.id && post.status === "published" && (!account_id || post.account_id === account_id),
    );
    // Three is also the number of sample captions taken below, so a generated voice has a full
    // set.
    if (read.length < 3) throw new Refusal(422, "Publish a few posts first, so that there is something to learn from");
    const row = voices(world).create({
      ...newVoice(world, brand.id, userFor(c, "signedIn").id),
      account_id,
      source: "generated",
      label: brand.displayName,
      summary: "Short, friendly sentences that start with what one sees or hears.",
      tone_of_voice: "Warm and matter-of-fact",
      sample_captions: read.slice(0, 3).map(({ payload }) => payload.caption),
      derived_from_count: read.length,
      generated_at: toApiTime(world.now()),
    });
    return c.json({ data: show(row) }, 201);
  });

  const { addAction } = addResource(api, {
    path,
    table: voices,
    may: "brand.social.publish",
    only: ["list", "create", "change", "remove"],
    fields: FIELDS,
    check: ({ label }) => ({ label: !label.trim() && "Give it a name" }),
    // The row is spread last, so what it holds wins over the defaults, while newVoice adds status,
    // source, creator and times.
    onCreate: (row, { user }) => ({ ...newVoice(world, row.brandId, user.id), ...row }),
    // The creator stays as it was, and the last person to make a change is kept beside it.
    onChange: (_row, { user }) => ({ edited_by_customer_id: Number(user.id), updated_at: toApiTime(world.now()) }),
    show,
  });
  addAction("activate", (row) => activate(world, row));
}
