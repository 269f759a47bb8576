// What a provider's own people see.
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { csvFile } from "../../files.ts";
import { exportTaskOf, queueExport } from "../../kernel/export-tasks.ts";
import { searchIn } from "../../paging.ts";
import { toDecimal } from "../../sales/figures.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import { agreements, cursorPage, providers, toProvider, type AgreementRow } from "./records.ts";
import { advancesOf, isActive, repaymentsOf, toAgreement, totalsOf } from "./repayments.ts";

const PROVIDERS = "/api/capital-portal/providers";
const AGREEMENT = `${PROVIDERS}/:providerId/agreements/:agreementId`;
const FILE_LASTS = 7 * DAY;

/** By the id of their task. */
const exported = table<{ id: string; agreementId: string; userId: string; startedAt: number; rows: number }>();

export function addPortalRoutes({ app, world }: Api): void {
  // Access takes two things: the user is marked for the portal, and is listed with the provider. A
  // marked user who is listed nowhere gets an empty list, not a refusal.
  function ownProviders(c: Context) {
    const user = userOf(c, world);
    if (!user.capitalProviderPortal) throw new Refusal(403, "This is for capital providers", { code: "not_entitled" });
    return providers(world).all(({ userIds }) => userIds.includes(user.id));
  }
  // Looks only among the user's own providers, so someone else's answers like one that doesn't
  // exist. It also hands over the provider's agreements, across all brands.
  function providerFor(c: Context) {
    const provider = ownProviders(c).find(({ id }) => id === c.req.param("providerId"));
    if (!provider) throw new Refusal(404, "There is no such provider");
    return { provider, own: agreements(world).all(({ providerId }) => providerId === provider.id) };
  }
  // Goes through providerFor, so an agreement can't be reached under a provider that it doesn't
  // belong to.
  function agreementFor(c: Context) {
    const row = providerFor(c).own.find(({ id }) => id === c.req.param("agreementId"));
    if (!row) throw new Refusal(404, "There is no such agreement");
    return row;
  }
  // Shared by the repayments list and the export, so both show the same amounts and states.
  const repaymentRows = (row: AgreementRow) =>
    repaymentsOf(world, row).map(({ id, at, amount, status }) => ({
      id,
      created_at: toIso(at),
      amount: toDecimal(amount, row.currency),
      status,
    }));

  app.get(PROVIDERS, (c) => c.json(cursorPage(c, ownProviders(c), toProvider)));

  app.get(`${PROVIDERS}/:providerId`, (c) => {
    const { provider, own } = providerFor(c);
    // Each currency gets its own summary, because amounts in different currencies can't be added.
    // The Set names each currency once, in the order of first appearance.
    const summaries = [...new Set(own.map(({ currency }) => currency))].map((currency) => {
      const rows = own.filter((row) => row.currency === currency);
      // The sums cover approved agreements only, while agreement_count takes in all states. With
      // one approved and one pending in pounds, the count is 2 and the sums come from one.
      const approved = rows.filter(({ state }) => state === "approved");
      const counts = { agreement_count: rows.length, active_count: rows.filter((row) => isActive(world, row)).length };
      return { currency, ...counts, ...totalsOf(world, approved, currency) };
    });
    return c.json({ ...toProvider(provider), summaries });
  });

  app.get(`${PROVIDERS}/:providerId/agreements`, (c) => {
    const query = c.req.query();
    const rows = providerFor(c).own.filter(({ state }) => !query.state || state === query.state);
    // Rows become answers before the search, which looks at the brand and event names found on the
    // answers.
    const answers = rows.toReversed().map((row) => toAgreement(world, row));
    const found = searchIn(answers, query, (each) => [each.brand_name, each.event_name, each.contract_reference]);
    return c.json(cursorPage(c, found, (each) => each));
  });

  app.get(AGREEMENT, (c) => c.json(toAgreement(world, agreementFor(c))));
  app.get(`${AGREEMENT}/advances`, (c) => c.json(advancesOf(agreementFor(c))));
  app.get(`${AGREEMENT}/repayments`, (c) =>
    c.json(cursorPage(c, repaymentRows(agreementFor(c)).toReversed(), (each) => each)),
  );

  app.post(`${AGREEMENT}/exports`, async (c) => {
    const row = agreementFor(c);
    const { kind } = await readAttributes<{ kind?: string }>(c);
    const { currency, contractReference: contract } = row;
    // Any kind other than "advances", a missing one included, exports the repayments; the file
    // name below follows the same rule.
    const lines =
      kind === "advances"
        ? advancesOf(row).items.map((each) => [each.paid_on, each.amount, each.reversed ? "reversed" : "paid"])
        : repaymentRows(row).map((each) => [each.created_at, each.amount, each.status]);
    // The file is made from the rows as they are now. Later repayments or reversals need a new
    // export.
    const file = csvFile(`agreement-${row.id}-${kind === "advances" ? kind : "repayments"}.csv`, [
      ["Date", "Amount", "Status", "Currency", "Contract"],
      ...lines.map((line) => [...line, currency, contract]),
    ]);
    // The time is read once, so the expiry given to the task and the one worked out in the list
    // below agree.
    const [userId, startedAt] = [userOf(c, world).id, world.now().getTime()];
    const id = queueExport(world, { userId, type: "capital", file, expiresAt: new Date(startedAt + FILE_LASTS) });
    // The task's id is kept with the agreement and the user, which is how the list below finds a
    // user's own exports of one agreement.
    exported(world).add({ id, agreementId: row.id, userId, startedAt, rows: lines.length });
    return c.json({ task_id: id }, 202);
  });

  app.get(`${AGREEMENT}/exports`, (c) => {
    const [agreement, user] = [agreementFor(c), userOf(c, world)];
    const own = exported(world).all(({ agreementId, userId }) => agreementId === agreement.id && userId === user.id);
    // Takes the five latest exports, still oldest first; the answer turns them round.
    const items = own.slice(-5).map(({ id, startedAt, rows }) => {
      // Status and progress are asked of the task each time, as they change after the export was
      // noted.
      const { status, progress } = exportTaskOf(world, id);
      // At exactly seven days a file still counts as unexpired. It is ready only when its task is
      // completed and this time hasn't passed.
      const expired = startedAt + FILE_LASTS < world.now().getTime();
      const times = { started_at: toIso(startedAt), expires_at: toIso(startedAt + FILE_LASTS) };
      return { id, status, progress, rows, expired, ready: status === "completed" && !expired, ...times };
    });
    return c.json({ items: items.toReversed() });
  });
}
