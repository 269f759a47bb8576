/*
 * Lets managers follow and settle the prizes that customers have won, and lets winners send the
 * details a prize needs. An award moves between statuses: ALLOWED says which actions its present
 * status permits, OUTCOMES where they lead, and each step is added to its history. Scores are
 * worked out anew for the list and only flag awards whose basis has shrunk; they change no status.
 * The claim page is found by the award's token and can move it on only while details are pending.
 */
import { html } from "hono/html";
import { Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { nameOf } from "../../names.ts";
import { outsidePage, readForm } from "../../outside/frame.ts";
import { pageOf, searchIn } from "../../paging.ts";
import { addResource } from "../../resource.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { metricOf, scoresOf } from "./metrics.ts";
import { awards, CLAIM_PATH, customerShown, judgedPrizes, waitingStatusOf, type AwardRow } from "./records.ts";
import { isOf, ownerFor, SCOPES } from "./scope.ts";

/**
 * The keys are also the statuses that the list counts. A cancelled award permits nothing more, so
 * cancelling is final.
 */
const ALLOWED = {
  pending_details: ["deliver", "cancel"],
  ready: ["deliver", "cancel"],
  delivered: ["undo_delivery"],
  cancelled: [] as string[],
};

/**
 * Functions of the award, because undoing a delivery has to work out which waiting status it goes
 * back to.
 */
const OUTCOMES: Record<string, (award: AwardRow) => AwardRow["status"]> = {
  deliver: () => "delivered",
  undo_delivery: waitingStatusOf,
  cancel: () => "cancelled",
};

/**
 * Without `scores`, `below_target_now` is false. An award won by rank is measured against the
 * value it was won with: won with 7, it is flagged at 6, whatever the prize's target is.
 */
function show(world: World, award: AwardRow, scores?: Map<string, number>) {
  const { id, prize, customerId, status, details, context, history } = award;
  // Who had a place among the first keeps it for as long as what they won it with stands.
  const needed = context.rank ? context.value : prize.target_value;
  // Awards from any other source didn't depend on a score, so they are never flagged.
  const isEarned = context.source === "earned";
  // Takes the last delivery, since one may have been undone and made again. After an undo there is
  // none to show.
  const delivery = status === "delivered" ? history.findLast(({ action }) => action === "deliver") : undefined;
  return {
    id: Number(id),
    prize_id: Number(prize.id),
    prize_name: prize.name,
    subject_type: prize.subject_type,
    customer: customerShown(world, customerId),
    status,
    details,
    context,
    history,
    below_target_now: isEarned && !!scores && (scores.get(customerId) ?? 0) < (needed ?? 0),
    delivered_at: delivery?.at,
    delivered_by: delivery?.by,
    allowed_actions: ALLOWED[status],
  };
}

export function addAwardRoutes(api: Api): void {
  const { app, world } = api;
  const entry = (action: string) => ({ action, at: toApiTime(+world.now()) });

  for (const { path, may } of SCOPES) {
    app.get(`/api/${path}/awards`, (c) => {
      const [owner, query] = [ownerFor(c), c.req.query()];
      // Prizes without a known metric have no scores to compare with.
      const earned = judgedPrizes(world, owner).filter(({ metric }) => metricOf(metric));
      // Scores are counted once for each prize, not for each award. The key is the prize object
      // itself, so `award.prize` must be that same object to find them.
      const scores = new Map(earned.map((prize) => [prize, scoresOf(world, prize)]));
      // A filter that wasn't sent falls back to the award's own value and so lets it through.
      const shown = awards(world)
        .all(isOf(owner))
        .filter(
          ({ prize }) => prize.id === (query.prize_id ?? prize.id) && prize.metric === (query.metric ?? prize.metric),
        )
        .map((award) => show(world, award, scores.get(award.prize)));
      // Searching comes after show, because it needs the customer's name and email as shown.
      const found = searchIn(shown, query, ({ customer }) => [customer.name, customer.email]).toReversed();
      const having = (status?: string) => found.filter((award) => !status || award.status === status);
      // Counted after the search but before the status filter, so the numbers stay put while one
      // status is picked.
      const counts = Object.fromEntries(Object.keys(ALLOWED).map((status) => [status, having(status).length]));
      const { rows, total } = pageOf(having(query.status), query);
      return c.json({ data: { awards: rows, counts }, meta: { total } });
    });

    const resource = addResource(api, {
      path: `${path}/awards`,
      table: awards,
      may,
      only: [],
      // No scores are passed here, so these answers don't flag a shortfall.
      show: (row) => show(world, row),
    });
    for (const [action, outcomeOf] of Object.entries(OUTCOMES))
      resource.addAction(action, (award, { sent, user }) => {
        const note = String(sent.reason ?? sent.note ?? "").trim();
        // Comes before the note is checked: if the award has moved on meanwhile, a missing reason
        // no longer matters.
        if (!ALLOWED[award.status].includes(action)) throw new Refusal(409, "award_changed", { code: "award_changed" });
        // A delivery needs no explanation; undoing it or cancelling does.
        refuseFields({ reason: action !== "deliver" && !note && "Required" });
        // Builds a new history and leaves the award's own untouched.
        return { status: outcomeOf(award), history: [...award.history, { ...entry(action), by: nameOf(user), note }] };
      });
  }

  // Where a winner gives the details that their prize needs.
  app.on(["GET", "POST"], `${CLAIM_PATH}/:token`, async (c) => {
    const [award] = awards(world).all(({ token }) => token === c.req.param("token"));
    // A cancelled award answers just like an unknown token.
    if (!award || award.status === "cancelled") return c.notFound();
    const names = award.prize.details_fields;
    // Details sent a second time are ignored, and the sender sees the thanks page.
    if (c.req.method === "POST" && award.status === "pending_details") {
      const sent = await readForm(c);
      // Keeps only the fields that the prize asks for, with empty text for missing ones. They are
      // set first, so waitingStatusOf gets the award with its details.
      award.details = Object.fromEntries(names.map((name) => [name, sent[name]?.trim() ?? ""]));
      award.status = waitingStatusOf(award);
      award.history.push(entry("details_given"));
    }
    const fields = names.map((name) => html`<label>${name} <input name="${name}" required /></label>`);
    const form = html`<form method="post">${fields}<button>Send details</button></form>`;
    // Reads the status after the update, so the request that sends the details is already answered
    // with the thanks.
    return c.html(
      outsidePage(award.prize.name, award.status === "pending_details" ? form : html`<p>We have your details.</p>`),
    );
  });
}
