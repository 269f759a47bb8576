/*
 * Shows the form for trading at an event and turns a sent form into trader rows, one for each
 * chosen date. Both routes go through openForm, which resolves the link and refuses with 410 once
 * no date is left to apply for. The POST checks the fields, then hands the writing to
 * oncePerRequestKey, so that a form sent twice under one key doesn't enter the same business
 * twice. Rows of several dates share an application_id, by which the trader's page later finds
 * them together.
 */
import type { Context } from "hono";
import { Refusal, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { announcedStartOf, announcedVenueOf } from "../events/event-day.ts";
import { storeFile } from "../kernel/uploads.ts";
import { sendMessage } from "../outside/messages.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { datesToApplyFor } from "../site/trade-setup.ts";
import { tradeSettingsOf } from "../site/traders/trade-settings.ts";
import { linkToPage, tradeFees, traderFields, traders } from "../site/traders.ts";
import { amend, enter } from "../workspace/collection.ts";
import { headerOfLink, headerWithPlace, makeDemoLinks, openLink } from "./links.ts";

interface Application {
  business_name: string;
  contact_name: string;
  email: string;
  phone: string;
  kind: string;
  offering: string;
  pitch_needs: string;
  website: string;
  power_amps: number | null;
  needs_water: boolean;
  pitch_fee_item_id: number | null;
  extras: { fee_item_id: number; quantity: number }[];
  answers: Record<string, string>;
  /** People don't see this field: whoever fills it in is a robot. */
  company_fax: string;
  /**
   * Without this field the application is for the first open date alone; an empty list is a choice
   * of no date and is refused.
   */
  event_ids?: number[];
}

/** The form with which businesses apply to trade at an event. */
export function addTradeApplicationLink({ app, world }: Api): void {
  // Beside the event's own link, which its organiser opens and closes.
  makeDemoLinks(world, { kind: "trade-application", eventId: "101", subjectId: "demo", person: "Traders" });
  const path = "/api/links/trade-application/:token";

  /** The form closes with the last date that one can apply for. */
  function openForm(c: Context) {
    const link = openLink(c, "trade-application");
    // Splitting off the first date proves that there is at least one, so both routes may read
    // dates[0] without a check.
    const [first, ...others] = datesToApplyFor(world, link.eventId);
    if (first) return { link, eventId: link.eventId, dates: [first, ...others] as const };
    throw new Refusal(410, "This event is over", { code: "link_revoked", data: headerOfLink(world, link) });
  }

  app.get(path, (c) => {
    const { link, eventId, dates } = openForm(c);
    const { application_intro: intro, application_questions: questions } = tradeSettingsOf(world, eventId);
    // The header is drawn for the first date that is still open, which needn't be the event that
    // the link names; fees and settings below stay with the link's event.
    const { organiser, event } = headerWithPlace(world, { ...link, eventId: dates[0].id });
    const data = {
      organiser,
      event: { ...event, venue_name: announcedVenueOf(world, dates[0]).displayName ?? null },
      intro,
      questions,
      fees: tradeFees(world)
        .all((fee) => fee.eventId === eventId)
        .map(({ eventId: _, ...fee }) => ({ ...fee, id: Number(fee.id) })),
      dates:
        dates.length > 1
          ? dates.map((each) => ({
              event_id: Number(each.id),
              date: announcedStartOf(each)?.slice(0, 10),
              name: each.displayName,
            }))
          : [],
    };
    return c.json({ data });
  });

  app.post(path, async (c) => {
    const { eventId, dates } = openForm(c);
    const form = await c.req.parseBody({ all: true });
    // The fields travel as JSON text in the one form field "input", because the body is multipart
    // for the sake of the photos.
    const input = JSON.parse(String(form.input)) as Application;
    // The field may be absent, one value or a list; wrapping and flattening gives a list in each
    // case, and anything that isn't a file drops out.
    const photos = [form["photos[]"] ?? []].flat().filter((each) => each instanceof File);
    const { company_fax, answers, event_ids, extras, pitch_fee_item_id, ...details } = input;
    const chosen = event_ids ? dates.filter(({ id }) => event_ids.includes(Number(id))) : dates.slice(0, 1);
    refuseFields({
      business_name: !details.business_name && "Required",
      email: !details.email.includes("@") && "Enter an email address",
      event_ids: !chosen.length && "Choose at least one date",
    });

    // Is synchronous and runs after the checks, so a refused form stores neither photos nor rows.
    // Of the answers, those to the event's current questions are kept, each with the question's
    // wording beside it; blank ones are left out.
    function apply(): void {
      const fields: (keyof Application & keyof typeof traderFields)[] = [
        "business_name",
        "contact_name",
        "email",
        "phone",
        "kind",
        "offering",
        "pitch_needs",
        "website",
      ];
      // An empty text becomes null, so "not given" has one form in the stored rows.
      const values = Object.fromEntries(fields.map((name) => [name, details[name as keyof typeof details] || null]));
      const stored = photos.map((file, index) => ({ id: index + 1, filename: file.name, url: storeFile(world, file) }));
      const known = traders(world)
        .all()
        .map((row) => row.application_id ?? 0);
      // Rows without an application count as 0, so known values of null, 1 and 2 give 3, and the
      // first one ever gives 1. A single date gets null, as there is nothing to tie together.
      const application_id = chosen.length > 1 ? Math.max(0, ...known) + 1 : null;
      // This event's own comes last, so that it is announced with all dates.
      const rows = chosen.toReversed().map((date) =>
        enter(world, "sales_vendor", traders, {
          ...structuredClone(traderFields),
          ...values,
          power_amps: details.power_amps,
          needs_water: details.needs_water,
          eventId: date.id,
          application_id,
          photos: stored,
          pitch_fee_id: pitch_fee_item_id,
          extras: extras.map(({ fee_item_id, quantity }) => ({ fee_id: fee_item_id, quantity })),
          answers: tradeSettingsOf(world, eventId).application_questions.flatMap(({ id, label }) =>
            answers[id]?.trim() ? [{ question: label, answer: answers[id] }] : [],
          ),
        }),
      );
      // The rows were entered in reverse, so the last one belongs to chosen[0], the same date that
      // the message names.
      const row = rows.at(-1)!;
      const link = linkToPage(world, row);
      amend(world, "sales_vendor", row, {});
      sendMessage(world, {
        to: details.email,
        subject: `Your application to trade at ${chosen[0]!.displayName}`,
        link,
      });
    }
    // A filled company_fax skips the storing and the message but gets the same 201 as a real
    // application, so the sender can't tell the difference. The photos are passed on by name
    // beside the input, in place of the files themselves.
    if (!company_fax) oncePerRequestKey(c, world, apply, { ...input, photos: photos.map(({ name }) => name) });
    return c.json({ data: { status: "received" } }, 201);
  });
}
