/*
 * Lets a brand list, set up, change and pause its automations. A request is checked first, then
 * saved() tidies the row and starts a new look, which may send messages straight away. What is
 * shown adds to the row what other tables know: its event and series, how often it has gone out,
 * and which narrower version stands in for it.
 */
import type { Api } from "../../api.ts";
import { eventSeries } from "../../events/series.ts";
import { addResource } from "../../resource.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { issuesOf } from "../designs/designs.ts";
import { actorOf, campaigns, eventRefOf, refuseForeignEvent, textIdOf } from "../records.ts";
import { plainBodyOf } from "../hub/copy.ts";
import { canSendMarketingTexts } from "../settings.ts";
import { covers, replacementOf, scopeOf, watchAutomations } from "./firing.ts";
import { recipeOf, RECIPES } from "./recipes.ts";
import { automations, BLANK_AUTOMATION, type AutomationRow } from "./records.ts";

/**
 * Two automations clash only if all of these are equal. A reminder one day before and another
 * three hours before can stand side by side, and so can one for all events and one for a single
 * event.
 */
const SAME_MESSAGE = ["recipe", "channel", "event_id", "series_id", "offset_minutes", "threshold_percent"] as const;

const scopeIdsOf = ({ event_id, series_id }: AutomationRow) => ({
  event_id: textIdOf(event_id),
  series_id: textIdOf(series_id),
});

/** What replaces it is told for the event in view, else for its own event. */
function showAutomation(world: World, row: AutomationRow, eventId?: string) {
  // Used for the row and for its replacement. Null without a series, and also when the series has
  // been deleted.
  const seriesOf = ({ series_id }: AutomationRow) => {
    const series = eventSeries(world).find(series_id ?? undefined);
    return series ? { name: series.name } : null;
  };
  const event = world.events.find(eventId ?? row.event_id ?? undefined);
  // Without an event there is nothing to compare, so a general automation that is shown on its own
  // has replaced_by null.
  const replacement = event && replacementOf(world, row, event);
  /** Where nobody could be reached, nothing has gone out. */
  const sent = campaigns(world).all(({ automationId, sentAt }) => automationId === row.id && !!sentAt);
  // Taken out so that the bare user id isn't shown; updated_by tells who it was.
  const { updatedBy, ...rest } = row;
  return {
    ...rest,
    event: eventRefOf(world, row.event_id),
    series: seriesOf(row),
    runs_count: sent.length,
    last_run_at: sent.length ? toApiTime(Math.max(...sent.map(({ sentAt = 0 }) => sentAt))) : null,
    replaced_by: replacement ? { scope: scopeOf(replacement), series: seriesOf(replacement) } : null,
    updated_by: actorOf(world, updatedBy),
  };
}

export function addAutomationRoutes(api: Api): void {
  const { world } = api;
  function saved(row: AutomationRow, { user }: { user: { id: string } }) {
    // The body follows the design, so a body sent along with a design is overwritten.
    if (row.design_document) row.body = plainBodyOf(row.design_document);
    // Ids are compared strictly when events are matched: a number 101 would cover no event with
    // the id "101".
    Object.assign(row, scopeIdsOf(row));
    // Comes after the tidying, because a row that is due now fires within this call and its
    // campaign copies the body as it stands. It also replaces the earlier watch, so the change
    // counts from now on.
    watchAutomations(world);
    return { updatedBy: user.id };
  }

  addResource(api, {
    path: "brands/:brandId/messaging/automations",
    table: automations,
    may: "brand.messaging",
    fields: BLANK_AUTOMATION,
    // A field with a text is refused with it, and one with false is fine. Another brand's event is
    // refused before the shortcut for pausing. That shortcut is for requests without a channel; a
    // whole form that happens to be paused is checked in full. The row here hasn't been through
    // saved() yet, so its ids are brought into the stored form before it is compared with the
    // others.
    check(row, { others, sent }) {
      refuseForeignEvent(world, row.brandId, row.event_id);
      const recipe = recipeOf(row.recipe);
      const isEmail = row.channel === "email";
      // Whatever is wrong with it, it can be paused.
      if (sent.status === "paused" && !("channel" in sent) && recipe) return {};
      // An unknown recipe is refused below, but the design check still needs a purpose until then.
      const purpose = recipe?.purpose ?? "marketing";
      const issues = isEmail ? issuesOf(world, row.brandId, { ...row, purpose }) : [];
      return {
        recipe: !recipe && "There is no such recipe",
        channel:
          row.channel === "sms" &&
          recipe?.purpose === "marketing" &&
          !canSendMarketingTexts(world, row.brandId) &&
          "To send marketing texts, you need your own text number.",
        series_id:
          !!row.series_id &&
          eventSeries(world).find(row.series_id)?.brandId !== row.brandId &&
          "Choose one of this brand's event series.",
        audience: !row.audience.type && "Choose who gets it.",
        subject: isEmail && !row.subject.trim() && "Required",
        body: isEmail && !row.body.trim() && !row.design_document && "Required",
        design_document:
          issues.some(({ code, level }) => level === "error" || (row.design_document && code === "empty_design")) &&
          "A link or a block needs fixing. The visual builder shows which.",
        sms_body: !isEmail && !row.sms_body.trim() && "Required",
        timing:
          others.some((other) => SAME_MESSAGE.every((name) => other[name] === { ...row, ...scopeIdsOf(row) }[name])) &&
          "This message is already set up for these events at this time. Change that one, or choose another time.",
      };
    },
    onCreate: saved,
    onChange: saved,
    version: "version",
    perPage: 20,
    // With an event in the query, a general automation tells whether that event has its own
    // version.
    show: (row, { query }) => showAutomation(world, row, query.event_id),
    arrange(rows, { query }) {
      const event = world.events.find(query.event_id);
      return rows.filter((row) => !query.event_id || (event && covers(world, row, event))).toReversed();
    },
    // The recipes come with every page, so that a new automation can be started from the same
    // answer.
    list: ({ rows, page, perPage, total }) => ({
      data: { recipes: RECIPES, automations: rows },
      meta: { page, per_page: perPage, total },
    }),
  });
}
