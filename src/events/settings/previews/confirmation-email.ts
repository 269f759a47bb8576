/*
 * Builds a sample confirmation email as one HTML string, in which the organiser can see their own
 * text in place. The template already holds escaped translations; the event's values and the
 * made-up order then replace its {{…}} marks one key after another.
 */
import i18next from "i18next";
import type { Event } from "@/kernel/events/event";
import { getFormat } from "@/kernel/format/useFormat";
import { cleanHtml } from "@/kit/html/clean-html";
import { escapeHtml } from "@/kit/values/escape-html";

/**
 * The dashed frame depends on :not(:empty), and a div holding only white space doesn't count as
 * empty. Trimming the custom text below keeps the frame away when there is none.
 */
const STYLE = `
  body { margin: 0; padding: 20px 16px; background: #f4f4f5; color: #18181b; font: 15px/1.5 system-ui, sans-serif; }
  main { max-width: 480px; margin: auto; padding: 24px; background: #fff; border-radius: 12px; overflow-wrap: anywhere; }
  h1 { margin: 0; font-size: 20px; line-height: 1.3; }
  img, iframe { max-width: 100%; }
  table { width: 100%; margin: 16px 0; border-collapse: collapse; }
  main > table td { padding: 8px 0; border-top: 1px solid #e4e4e7; }
  main > table td + td { text-align: right; white-space: nowrap; }
  small { color: #52525b; }
  .is-edit-mode .custom:not(:empty) { padding: 0 12px; border: 1px dashed #a1a1aa; border-radius: 8px; }`;

const say = (key: string, values?: Record<string, string>) =>
  escapeHtml(i18next.t(`events:confirmationEmail.sample.${key}`, { ...values }));

/**
 * A function rather than a constant, so the translations are looked up at each rendering and
 * follow the language then set.
 */
const template = () => `<!doctype html>
<style>${STYLE}</style>
<body class="{{body_class}}"><main>
  <h1>{{event_name}}</h1>
  <small>{{event_date}}</small>
  <p>${say("greeting")} {{customer_first_name}},</p>
  <p>${say("thanks")}</p>
  <div class="custom">{{additional_information}}</div>
  <table>
    <tr><td>{{ticket_type_name}}<br><small>{{customer_full_name}} · {{order_sku}}</small></td><td>{{order_price}}</td></tr>
    <tr><td><b>${say("total")}</b></td><td><b>{{order_total}}</b></td></tr>
  </table>
  <small>${say("order")} {{order_id}} · {{event_name}}</small>
</main></body>`;

/** The email of a made-up order, with the organiser's own text in it. */
export function renderConfirmationEmailPreview(customText: string, event: Partial<Event>): string {
  const format = getFormat();
  // With || an empty displayName falls through to the short name, too, and then to the sample
  // name.
  const name = event.displayName || event.shortName || i18next.t("events:confirmationEmail.sample.event");
  const price = format.money(2500, event.currency?.currency ?? "GBP");
  // Takes each letter or digit that starts a word: "Opening Night" gives "ON". With a start on
  // 2031-05-14 the order_sku becomes "ON310514".
  const initials =
    name
      .match(/(?<!\S)[\p{L}\d]/gu)
      ?.join("")
      .toUpperCase() ?? "";
  // The order matters, as each replacement also sees the text put in before it. The organiser's
  // text comes after the order's values, so an {{order_id}} typed there stays as it is.
  const fillings = {
    customer_first_name: "Alex",
    customer_full_name: "Alex Morgan",
    event_name: escapeHtml(name),
    event_date: format.venueTime(event.startDate),
    order_id: "104729",
    ticket_type_name: say("ticketType"),
    order_sku: `${initials}${event.startDate?.slice(2, 10).replaceAll("-", "") ?? ""}`,
    order_price: price,
    order_total: price,
    additional_information: cleanHtml(customText).trim(),
    body_class: "is-edit-mode",
  };
  // A function as the replacement keeps a "$&" as it was typed.
  return Object.entries(fillings).reduce((html, [key, text]) => html.replaceAll(`{{${key}}}`, () => text), template());
}
