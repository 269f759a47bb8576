import type { Context } from "hono";
import { html } from "hono/html";
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { eventsOfSeries, seriesOfEvent } from "../events/series.ts";
import { outsidePage, readForm } from "../outside/frame.ts";
import { links, makeLink, stateOfLink, stopLink } from "../portals/links.ts";
import { addResource } from "../resource.ts";
import { eventFor } from "../rights.ts";
import { toIso } from "../times.ts";
import { enter, noNumber, noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import type { EventRow } from "../world.ts";
import { seedLoadInSlots } from "./seed-traders.ts";
import { tradeFeeFields, tradeFees, traderFields, traders } from "./traders.ts";

interface Question {
  id: string;
  label: string;
  kind: string;
  required: boolean;
  options: string[];
}

const settingFields = {
  application_intro: noText,
  application_questions: [] as Question[],
  fee_tax_mode: "event",
  fee_tax_class_id: noNumber,
  contract_terms: noText,
  email_templates: {} as Record<string, { subject: string; body: string }>,
  series_event_ids: [] as number[],
  directory_default_view: "grid",
  directory_intro: noText,
  directory_show_pitch: true,
};
type SettingsRow = WorkspaceRow & typeof settingFields;

const tradeSettings = workspaceTable(settingFields, () => []);

export const loadInSlotFields = { label: noText, starts_at: "", ends_at: "", capacity: 1 };
export const loadInSlots = workspaceTable({ ...loadInSlotFields, booked_count: 0 }, seedLoadInSlots);

const TAX_CLASSES = [
  { id: 1, name: "Standard rate, 20%" },
  { id: 2, name: "No tax" },
];

export function addTradeSetupRoutes(api: Api): void {
  const { app, world } = api;
  const path = "event/:eventId/trade-setup";

  function settingsOf(eventId: string): SettingsRow {
    const at = toIso(world.now());
    const fresh = { ...structuredClone(settingFields), eventId, version: 1, created_at: at, updated_at: at };
    return tradeSettings(world).all((row) => row.eventId === eventId)[0] ?? tradeSettings(world).create(fresh);
  }
  const applicationOf = (eventId: string) =>
    links(world)
      .all((link) => link.kind === "trade-application" && link.eventId === eventId)
      .at(-1);

  function otherDates(eventId: string) {
    const series = seriesOfEvent(world, world.events.find(eventId)!);
    return series ? eventsOfSeries(world, series.id).filter(({ id }) => id !== eventId) : [];
  }

  function shown(c: Context, eventId: string) {
    const { id: _id, eventId: _event, ...settings } = settingsOf(eventId);
    const ofEvent = <Row extends WorkspaceRow>(rows: Row[]) =>
      rows.filter((row) => row.eventId === eventId).map(({ eventId: _, id, ...row }) => ({ id: Number(id), ...row }));
    const link = applicationOf(eventId);
    const isOpen = !!link && stateOfLink(world, link) === "active";
    return {
      application: { is_open: isOpen, url: isOpen ? new URL(`/_outside/${link.id}`, c.req.url).href : null },
      settings,
      tax_classes: TAX_CLASSES,
      series_candidates: otherDates(eventId).map(({ id, displayName, startDate }) => ({
        event_id: Number(id),
        date: startDate?.slice(0, 10),
        name: displayName,
      })),
      fees: ofEvent(tradeFees(world).all()),
      load_in_slots: ofEvent(loadInSlots(world).all()),
    };
  }

  app.get(`/api/${path}`, (c) => c.json({ data: shown(c, eventFor(c, "event.workspace").id) }));

  const change =
    (act: (settings: SettingsRow, sent: Record<string, unknown>) => object | void) => async (c: Context) => {
      const { id } = eventFor(c, "event.edit");
      const sent = await readAttributes(c);
      const settings = settingsOf(id);
      if (Number(sent.expected_version) !== settings.version)
        throw new Refusal(409, "Somebody else has changed this", { code: "version_conflict", data: settings });
      Object.assign(settings, act(settings, sent), { version: settings.version + 1 });
      return c.json({ data: shown(c, id) });
    };

  app.patch(
    `/api/${path}/settings`,
    change((_, sent) => {
      const known = Object.fromEntries(Object.entries(sent).filter(([name]) => name in settingFields));
      const questions = (known.application_questions as Question[] | undefined)?.map((question) => ({
        ...question,
        id: question.id ?? crypto.randomUUID(),
      }));
      return { ...known, ...(questions && { application_questions: questions }) };
    }),
  );
  app.post(
    `/api/${path}/open`,
    change(({ eventId }, { new_link }) => {
      const last = applicationOf(eventId);
      if (last && !new_link) last.stoppedAt = null;
      else {
        if (last) stopLink(world, last);
        makeLink(world, { kind: "trade-application", eventId, subjectId: eventId, person: "Traders" });
      }
    }),
  );
  app.post(
    `/api/${path}/close`,
    change(({ eventId }) => {
      const link = applicationOf(eventId);
      if (link) stopLink(world, link);
    }),
  );

  addResource(api, {
    path: `${path}/fees`,
    only: ["create", "change", "remove"],
    may: "event.edit",
    version: "version",
    table: tradeFees,
    fields: tradeFeeFields,
    check: ({ name, price_cents, deposit_cents }) => ({
      name: !name.trim() && "Required",
      price_cents: price_cents < 0 && "Enter 0 or more",
      deposit_cents: (deposit_cents ?? 0) < 0 && "Enter 0 or more",
    }),
  });
  addResource(api, {
    path: `${path}/load-in-slots`,
    only: ["create", "change", "remove"],
    may: "event.edit",
    table: loadInSlots,
    fields: loadInSlotFields,
    check: ({ starts_at, ends_at, capacity }) => ({
      ends_at: !(ends_at > starts_at) && "Must be after the start",
      capacity: capacity < 1 && "Must be at least 1",
    }),
    onRemove({ booked_count }) {
      if (booked_count) throw new Refusal(409, "Somebody is booked on this time", { code: "slot_booked" });
    },
  });

  // The application page of the platform is still to come.
  const address = "/_outside/trade-application/:token";
  function eventOfLink(c: Context) {
    const link = links(world).find(`trade-application/${c.req.param("token")}`);
    return link && stateOfLink(world, link) === "active" ? world.events.find(link.eventId) : undefined;
  }
  const datesOf = (event?: EventRow): EventRow[] => {
    const asked = event ? settingsOf(event.id).series_event_ids : [];
    return event ? [event, ...otherDates(event.id).filter(({ id }) => asked.includes(Number(id)))] : [];
  };
  app.get(address, (c) => {
    const event = eventOfLink(c);
    const field = (name: string, label: string, type = "text") =>
      html`<label>${label}<input name="${name}" type="${type}" required /></label>`;
    const { application_intro: intro, application_questions: questions } = event ? settingsOf(event.id) : settingFields;
    const askFor = ({ id, label, kind, required, options }: Question) => {
      const choices = kind === "yes_no" ? ["yes", "no"] : options;
      return html`<label
        >${label}${
          /yes_no|choice/.test(kind)
            ? html`<select name="answer_${id}">
                ${!required && html`<option></option>`}${choices.map((choice) => html`<option>${choice}</option>`)}
              </select>`
            : html`<input name="answer_${id}" ${required ? "required" : ""} />`
        }</label
      >`;
    };
    const form = html`<form method="post">
      ${intro && html`<p>${intro}</p>`} ${field("business_name", "Business name")} ${field("contact_name", "Your name")}
      ${field("email", "Email", "email")}
      <label
        >Kind of trader<select name="kind">
          ${["food", "drink", "market", "sponsor"].map((kind) => html`<option>${kind}</option>`)}
        </select></label
      >
      ${field("offering", "What you sell")}
      <label>Power needed, in amps<input name="power_amps" type="number" min="0" /></label>
      ${questions.map(askFor)}
      ${
        datesOf(event).length > 1 &&
        html`<p>Which dates do you want to trade?</p>
          ${datesOf(event).map(
            ({ id, displayName }) =>
              html`<label><input type="checkbox" name="date_${id}" checked /> ${displayName}</label>`,
          )}`
      }
      <button>Apply</button>
    </form>`;
    return c.html(
      event
        ? outsidePage(`Trade at ${event.displayName}`, form)
        : outsidePage("Applications are closed", html`<p>Ask the organiser for a new link.</p>`),
    );
  });
  app.post(address, async (c) => {
    const event = eventOfLink(c);
    if (!event) return c.redirect(c.req.path);
    const form = await readForm(c);
    const { business_name = "", contact_name, email, kind = "food", offering = "", power_amps } = form;
    const chosen = datesOf(event).filter(({ id }) => form[`date_${id}`]);
    const application_id = chosen.length > 1 ? traders(world).all().length + 1 : null;
    // This event's own comes last, so that it is announced with all dates.
    for (const { id: eventId } of chosen.length ? chosen.toReversed() : [event])
      enter(world, "sales_vendor", traders, {
        ...structuredClone(traderFields),
        eventId,
        application_id,
        answers: settingsOf(event.id).application_questions.flatMap(({ id, label }) => {
          const answer = form[`answer_${id}`]?.trim();
          return answer ? { question: label, answer } : [];
        }),
        business_name,
        kind,
        offering,
        contact_name: contact_name ?? null,
        email: email ?? null,
        power_amps: power_amps ? Number(power_amps) : null,
      });
    return c.html(outsidePage("Application sent", html`<p>The event team will answer by email.</p>`));
  });
}
