// One advertising experiment with its creatives, for the previews that the assistant's results name.
import { createHash } from "node:crypto";
import type { Context } from "hono";
import { userOf, type Api } from "../api.ts";
import { say, serverTool, type Script } from "./assistant-scripts.ts";

/**
 * Heights for pictures that are all 1080 wide. The keys double as format names in placementsOf and
 * must match the pattern of the picture route, or a preview_url leads nowhere.
 */
const HEIGHTS: Record<string, number> = { square: 1080, feed_portrait: 1350, story: 1920 };
const HEADLINE = "Your night starts here";

const digestOf = (text: string): string => createHash("sha256").update(text).digest("hex");

const CONCEPT = { experiment_id: 1, campaign_id: 1, concept_key: "night_out" };
/**
 * The digests are taken from fixed words, not from picture data, so they stay the same from one
 * start to the next.
 */
const VISUAL = { visual_key: "stage_lights", source_sha256: digestOf("visual") };
const IMAGE = { asset_key: "stage_lights_square", source_sha256: digestOf("image") };
const DRAFT = { ad_id: 1, campaign_id: 1, creative_fingerprint: digestOf("draft") };

/**
 * Yields the constants that the routes below also answer with, so the keys and digests in the tool
 * results match what the previews then load.
 */
export const showAdPreviews: Script = function* () {
  yield* serverTool("get_meta_acquisition_visual", CONCEPT, () => ({ visual_preview: { ...CONCEPT, ...VISUAL } }));
  yield* serverTool("get_meta_acquisition_saved_image", CONCEPT, () => ({ image_preview: { ...CONCEPT, ...IMAGE } }));
  yield* serverTool("get_meta_acquisition_saved_image_draft", { ad_id: 1 }, () => ({ draft_review_preview: DRAFT }));
  yield* say("Here are the visual, the saved image and the draft ad. Check them before anything is launched.");
};

/**
 * Lists one placement per format. The address is built on the request's own URL, so it points to
 * the host that was asked.
 */
const placementsOf = (c: Context) =>
  Object.keys(HEIGHTS).map((format) => ({
    format,
    key: `${VISUAL.visual_key}_${format}`,
    visual_key: VISUAL.visual_key,
    sha256: digestOf(format),
    preview_url: new URL(`/_outside/ad-creatives/${format}`, c.req.url).href,
  }));

export function addAdPreviewRoutes({ app, world }: Api): void {
  app.get("/api/admin/meta-ads/experiments/1", (c) => {
    userOf(c, world);
    const concept = {
      key: CONCEPT.concept_key,
      reusable_visuals: [VISUAL],
      reusable_images: [IMAGE],
      assets: placementsOf(c),
    };
    return c.json({ data: { id: 1, campaign_id: 1, concepts: [{ ...concept, saved_assets: [] }] } });
  });

  app.get("/api/admin/meta-ads/campaigns/1/ads/1/reused-image-review", (c) => {
    userOf(c, world);
    const copy = {
      headline: HEADLINE,
      primary_text: "Live music, every week.",
      link_description: "Tickets on sale now",
      call_to_action: "LEARN_MORE",
    };
    return c.json({
      data: {
        ...DRAFT,
        status: "draft",
        copy,
        destination_url: "https://tickets.example/",
        placements: placementsOf(c),
      },
    });
  });

  // The pattern admits just the three formats, so the lookup in HEIGHTS finds a number.
  app.get("/_outside/ad-creatives/:format{square|feed_portrait|story}", (c) => {
    // Positions are percentages, so one drawing fits the three heights: in a story of 1920 the
    // headline sits at 1536, in a square of 1080 at 864.
    const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="1080" height="${HEIGHTS[c.req.param("format")]}"><rect width="100%" height="100%" fill="#312e81"/><circle cx="50%" cy="38%" r="240" fill="#f59e0b"/><text x="50%" y="80%" fill="#fff" font-family="sans-serif" font-size="84" text-anchor="middle">${HEADLINE}</text></svg>`;
    return c.body(picture, 200, { "Content-Type": "image/svg+xml" });
  });
}
