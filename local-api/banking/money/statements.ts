/*
 * Answers the bank's statement export routes: asking for one, listing them, looking one up and
 * downloading its file. A POST stores only what was asked; the status is worked out from the row's
 * age and the file is built from the ledger at each download. The reading routes go through one
 * check that finds the brand, demands SCA and narrows the rows to that brand. The period
 * arithmetic in statementOf works on its own and is exported along with the preparation time.
 */
import type { Context } from "hono";
import { readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY, HOUR, SECOND } from "../../clock.ts";
import { csvFile, sendFile } from "../../files.ts";
import { toDecimal } from "../../sales/figures.ts";
import { USERS } from "../../seed.ts";
import { table } from "../../table.ts";
import { toApiDay, toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import { BANK, bankFor, SEEDED } from "../account.ts";
import { balancesOf, movementsOf } from "../ledger.ts";
import { toActor } from "../payment-settings.ts";
import { requireSca } from "../security.ts";
import { bankPage, bankRefusal, oncePerRequestId, refuseInvalid } from "../wire.ts";

/**
 * An export younger than this is still "preparing". Nothing runs in the meantime: once the age
 * reaches four seconds the status reads "ready".
 */
export const STATEMENT_TAKES = 4 * SECOND;
const KEPT_FOR = 7 * DAY;
const MOST_PER_HOUR = 20;

/**
 * Keeps the request, not the file, so a download within the seven days shows the ledger as it is
 * at that moment.
 */
interface ExportRow {
  id: string;
  brandId: string;
  kind: "statement" | "activity";
  /** Days, in UTC. */
  from: string;
  /**
   * Inclusive: statementOf adds a day to it to get the end of the period.
   */
  to: string;
  /**
   * Left out or empty, the export covers every currency and shows no opening or closing balance.
   */
  currency?: string;
  format: "pdf" | "csv";
  createdAt: number;
  createdBy: string;
}

/**
 * Two exports for the seeded brand, one on each side of the seven days: the one from 33 days ago
 * has expired, the one from 2 days ago can still be downloaded.
 */
const statementExports = table<ExportRow>(({ startedAt }) =>
  [33, 2].map((daysAgo) => {
    const createdAt = startedAt.getTime() - daysAgo * DAY;
    // The last day of the month before the export: made on 2024-05-15, it goes to 2024-05-01 and
    // back one day to 2024-04-30, so the period starts on 2024-04-01.
    const to = toApiDay(Date.parse(`${toApiDay(createdAt).slice(0, 8)}01`) - DAY);
    const asked = { kind: "statement", from: `${to.slice(0, 8)}01`, to, currency: "GBP", format: "pdf" } as const;
    return { ...asked, id: `exp_${daysAgo}`, brandId: SEEDED.brandId, createdAt, createdBy: USERS.owner.id };
  }),
);

type Period = Pick<ExportRow, "brandId" | "from" | "to" | "currency">;

/** The period's movements; with a currency, also its balance before and after them. */
export function statementOf(world: World, { brandId, from, to, currency }: Period) {
  // balanceAt takes the last match in this list, so the movements have to run from oldest to
  // newest.
  const all = movementsOf(world, brandId).filter((each) => !currency || each.currency === currency);
  // The end is the first moment after the last day. From 2024-04-01 to 2024-04-30 covers all that
  // is before 2024-05-01T00:00Z, the whole of the 30th included.
  const [start, end] = [Date.parse(from), Date.parse(to) + DAY];
  // The balance left by the last movement strictly before the moment, or 0 when there is none.
  // Without a currency this would be the balance of whichever currency moved last, so callers may
  // use it only with one.
  const balanceAt = (moment: number) => all.findLast(({ at }) => at < moment)?.balanceAfter ?? 0;
  return {
    opening: balanceAt(start),
    closing: balanceAt(end),
    movements: all.filter(({ at }) => at >= start && at < end),
  };
}

async function fileOf(world: World, row: ExportRow, holder: string): Promise<File> {
  const { opening, closing, movements } = statementOf(world, row);
  // The empty currency drops out of the name: "statement_GBP_2024-04-01_2024-04-30.pdf", but
  // "activity_2024-04-01_2024-04-30.csv".
  const name = `${[row.kind, row.currency, row.from, row.to].filter(Boolean).join("_")}.${row.format}`;
  if (row.format === "csv")
    return csvFile(name, [
      ["Date", "Type", "Description", "Currency", "Amount", "Fee", "Balance after"],
      // As numbers: a text that starts with a minus would be defused like a formula.
      ...movements.map(({ at, type, description, currency, amount, fee = 0, balanceAfter }) => [
        toIso(at),
        type,
        description,
        currency,
        ...[amount, fee, balanceAfter].map((minor) => Number(toDecimal(minor, currency))),
      ]),
    ]);
  // The default currency serves the two balance lines, which are added only when the row has one;
  // each movement passes its own.
  const figure = (minor: number, currency = row.currency!) => `${toDecimal(minor, currency)} ${currency}`;
  // Loaded here so that the PDF code is needed only once somebody downloads a PDF.
  const { bankPdf } = await import("./bank-pdf.ts");
  return bankPdf(name, row.kind === "statement" ? "Account statement" : "All activity", [
    ["Account holder", holder],
    ["Period", `${row.from} to ${row.to}`],
    ...(row.currency
      ? [
          ["Opening balance", figure(opening)],
          ["Closing balance", figure(closing)],
        ]
      : []),
    [],
    ["Date", "What happened", "Amount", "Balance after"],
    ...movements.map(({ at, description, amount, currency, balanceAfter }) => [
      toApiDay(at),
      description.slice(0, 44),
      figure(amount, currency),
      figure(balanceAfter, currency),
    ]),
  ]);
}

/**
 * The text must come back unchanged after parsing. A full timestamp parses too but differs from
 * its day, so it is refused, and a missing value becomes "", which doesn't parse.
 */
const isDay = (text = "") => !Number.isNaN(Date.parse(text)) && toApiDay(Date.parse(text)) === text;

export function addStatements({ app, world }: Api): void {
  const path = `${BANK}/statement-exports`;
  // Measured on the world's clock, so moving that clock forward also makes exports ready or
  // expired.
  const ageOf = ({ createdAt }: ExportRow) => world.now().getTime() - createdAt;
  // Both limits belong to the later state: at exactly 4 seconds it is ready, at exactly 7 days
  // expired.
  function statusOf(row: ExportRow) {
    if (ageOf(row) < STATEMENT_TAKES) return "preparing";
    return ageOf(row) < KEPT_FOR ? "ready" : "expired";
  }
  // The user who asked must still be found among the world's users, as the lookup has no fallback.
  const toAnswer = (row: ExportRow) => ({
    export_id: row.id,
    kind: row.kind,
    from_date: row.from,
    to_date: row.to,
    currencies: row.currency ? [row.currency] : [],
    format: row.format,
    status: statusOf(row),
    requested_by: toActor(world.users.find(row.createdBy)!),
    expires_at: toIso(row.createdAt + KEPT_FOR),
  });
  function checked(c: Context) {
    const { brand, account } = bankFor(c);
    requireSca(c, brand.id);
    return { account, own: statementExports(world).all(({ brandId }) => brandId === brand.id) };
  }
  function exportOf(c: Context): ExportRow {
    // Searched among the brand's own rows only, so the id of another brand's export gets the same
    // 404 as an unknown one.
    const row = checked(c).own.find(({ id }) => id === c.req.param("id"));
    if (!row) throw bankRefusal(404, "EXPORT_NOT_FOUND", "There is no such statement");
    return row;
  }

  app.get(path, (c) => c.json(bankPage(c, checked(c).own.toReversed(), toAnswer)));
  app.get(`${path}/:id`, (c) => c.json({ item: toAnswer(exportOf(c)) }));
  app.get(`${path}/:id/download`, async (c) => {
    const row = exportOf(c);
    // The two refusals differ so that a client can tell "try again soon" (409) from "ask for a new
    // one" (410).
    if (statusOf(row) === "preparing") throw bankRefusal(409, "EXPORT_NOT_READY", "It isn't ready yet");
    if (statusOf(row) === "expired") throw bankRefusal(410, "EXPORT_EXPIRED", "It has expired");
    return sendFile(c, await fileOf(world, row, checked(c).account.businessName));
  });

  app.post(path, async (c) => {
    const { brand, user } = bankFor(c);
    const sent = await readAttributes<Record<string, string | undefined>>(c);
    // The checks and the creation share one callback without an await, so no other request can add
    // a row between counting the exports and creating this one.
    const row = oncePerRequestId(c, sent, () => {
      const { kind, from_date: from = "", to_date: to = "", currency, format } = sent;
      const now = world.now().getTime();
      // Where the user is, it may be tomorrow already.
      const isPeriod = isDay(from) && isDay(to) && from <= to && to <= toApiDay(now + DAY);
      // Each entry is either false or the message for that field, so several wrong fields can be
      // passed on together. The end must lie before the same date a year later: from 2024-03-01,
      // the last day allowed is 2025-02-28.
      refuseInvalid({
        kind: kind !== "statement" && kind !== "activity" && "Choose what you need",
        format: format !== "pdf" && format !== "csv" && "Choose a file type",
        period:
          !(isPeriod && to < `${Number(from.slice(0, 4)) + 1}${from.slice(4)}`) && "Choose up to a year of past days",
        currency: kind === "statement" && !currency && "Choose one currency",
      });
      // Reached only with a known kind and format; "activity" may be either file type.
      if (kind === "statement" && format !== "pdf") throw bankRefusal(422, "FORMAT_UNAVAILABLE", "It is a PDF only");
      if (currency && !balancesOf(world, brand.id).some((held) => held.currency === currency))
        throw bankRefusal(422, "CURRENCY_UNAVAILABLE", "There is no balance in that currency");
      const rows = statementExports(world);
      // Counts the brand's exports of the last hour, whoever asked for them. With 20 there the
      // next is refused, and since a refusal creates no row it doesn't lengthen the wait.
      if (rows.all((each) => each.brandId === brand.id && ageOf(each) < HOUR).length >= MOST_PER_HOUR)
        throw bankRefusal(429, "TOO_MANY_EXPORTS", "Too many statements in the last hour");
      // The cast's type leaves out currency, but the object still carries it and the spread below
      // stores it.
      const asked = { kind, format, from, to, currency } as Pick<ExportRow, "kind" | "format" | "from" | "to">;
      return rows.create({ ...asked, brandId: brand.id, createdAt: now, createdBy: user.id });
    });
    return c.json({ item: toAnswer(row) }, 201);
  });
}
