/*
 * Puts four sample campaigns into a world, at most once for each world. Their times count from the
 * moment the world started, so they keep their distance from its clock. The scheduled one is also
 * handed to `awaitSchedule`, because a stored row alone sends nothing.
 */
import { DAY } from "../../clock.ts";
import type { World } from "../../world.ts";
import { awaitSchedule } from "../outbox.ts";
import { BLANK_CAMPAIGN, campaigns, type CampaignRow } from "../records.ts";
import { letterOf, plainBodyOf } from "./copy.ts";

/**
 * Held weakly, so remembering a world here doesn't keep it in memory.
 */
const seeded = new WeakSet<World>();

/** Lantern Hall's messages, one in each lasting status; made when the hub is first opened. */
export function seedCampaigns(world: World): void {
  if (seeded.has(world)) return;
  seeded.add(world);
  // Negative days lie ahead: `ago(-8)` is eight days after the world's start.
  const ago = (days: number) => +world.startedAt - days * DAY;
  function add(
    id: string,
    name: string,
    text: string,
    at: number,
    { status = "draft", ...more }: Partial<CampaignRow>,
  ) {
    // Looks at the purpose as passed in, before the blank campaign's values are added, so a
    // message that names none is written like one that isn't service.
    const design_document = letterOf("Hello {first_name}", text, more.purpose !== "service");
    const by = { createdBy: "1", updatedBy: "1", approvedBy: status === "draft" ? undefined : "1" };
    // Holds just the status reached, without the steps that a real sending would have recorded on
    // the way.
    const history = status === "draft" ? [] : [{ status, at, userId: "1" }];
    const content = {
      name,
      subject: name,
      design_document,
      body: plainBodyOf(design_document),
      audience: { type: "event_all" },
    };
    const start = {
      id,
      brandId: "10",
      event_id: "101",
      origin: "manual",
      version: 1,
      createdAt: at,
      updatedAt: at,
    } as const;
    // Later spreads win, so `more` has to stay last: the "brand_subscribers" of message 2 replaces
    // the "event_all" from `content`. `status` stands apart because it was taken out of `more`.
    return campaigns(world).add({ ...BLANK_CAMPAIGN, ...start, ...by, ...content, status, history, ...more });
  }
  add("1", "Everything you need for the night", "Bring your ticket and some ID.", ago(1), { purpose: "service" });
  add("2", "Tickets are on sale", "We'd love to see you there.", ago(20), {
    status: "sent",
    sentAt: ago(20),
    audience: { type: "brand_subscribers" },
    stats: { recipients: 412, delivered: 409, opened: 188 },
  });
  add("3", "A thank-you to those who came", "Thank you for coming.", ago(3), {
    status: "failed",
    audience: { type: "event_checked_in" },
    failureReason: "Nobody in this group could be reached.",
  });
  const briefing = {
    status: "scheduled",
    purpose: "service",
    audience: { type: "event_team" },
    scheduledAt: ago(-8),
  } as const;
  // `awaitSchedule` compares the row's status and time again when the moment comes, so it needs
  // the stored row that `add` returns.
  awaitSchedule(world, add("4", "Briefing for the team", "We meet an hour before doors.", ago(2), briefing));
}
