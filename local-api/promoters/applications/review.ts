import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { startTask } from "../../kernel/tasks.ts";
import { nameOf } from "../../names.ts";
import { paged, pageOf, searchIn } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { may } from "../../rights.ts";
import { toIsoOrNull } from "../../times.ts";
import type { UserRow } from "../../world.ts";
import { checkCommission, decide, UNDO_TAKES, undoApproval, type SentDecision } from "./decisions.ts";
import { applicantOf, applications, appliedAtOf, belongsTo, isUpdated, queueScreening, STATUSES } from "./records.ts";
import { toApplication, toApplicationDetail, type ApplicationRow } from "./records.ts";
import { eventTenant, reviewedTenant, settingsOf, type Tenant } from "./settings.ts";

type Filter = { status?: string; suggestion?: string; updated?: unknown; event_id?: string | number };
type Chosen = { application_ids?: number[]; versions?: Record<string, number> };
type EveryMatch = { filter?: Filter; as_of?: string; expected_total?: number };

const JOB_TAKES = 4 * SECOND;

const ORDERS: Record<string, ((row: ApplicationRow) => number) | undefined> = {
  newest: (row) => -appliedAtOf(row),
  followers: ({ answers }) => -Number(answers.audience_size ?? 0),
  expected_sales: ({ answers }) => -Number(answers.expected_sales ?? 0),
};

const matches = (row: ApplicationRow, { status, suggestion, updated, event_id }: Filter) =>
  (!status || row.status === status) &&
  (!suggestion || suggestion === (row.screening.status === "queued" ? "pending" : row.screening.suggestion)) &&
  (!updated || isUpdated(row)) &&
  (!event_id || row.eventId === String(event_id));

export function addApplicationReviewRoutes({ app, world }: Api): void {
  /** The brands for which a decision on every match is under way, once for each. */
  const deciding: string[] = [];

  const rowsOf = (tenant: Tenant, filter: Filter) =>
    applications(world).all((row) => belongsTo(world, row, tenant) && matches(row, filter));

  function rowOf(tenant: Tenant, id: string | number | undefined): ApplicationRow {
    const row = applications(world).find(id);
    if (!row || !belongsTo(world, row, tenant)) throw new Refusal(404, "This application doesn't exist");
    return row;
  }

  function forChosen(tenant: Tenant, sent: Chosen, act: (row: ApplicationRow, version?: number) => object) {
    const { application_ids = [], versions = {} } = sent;
    if (application_ids.length > 100) throw new Refusal(400, "At most 100 applications at a time", { code: "invalid" });
    const outcomes = application_ids.map((id) => rowOf(tenant, id)).map((row) => act(row, versions[row.id]));
    return {
      changed: outcomes.filter((one) => !("reason" in one)),
      skipped: outcomes.filter((one) => "reason" in one),
    };
  }

  function decideChosen(tenant: Tenant, user: UserRow, sent: SentDecision & Chosen) {
    const { decision, message, questions = [], application_ids = [] } = sent;
    if (decision === "request_info") {
      if (!message?.trim()) throw new Refusal(422, "A note is required", { code: "message_required" });
      const asks = (id: number, key: string) => {
        const form = settingsOf(world, eventTenant(world, rowOf(tenant, id).eventId));
        return key in form.questions || form.custom_questions.some((one) => one.key === key);
      };
      if (!application_ids.every((id) => questions.every((key) => asks(id, key))))
        throw new Refusal(400, "Unknown question", { code: "invalid", beside: { field: "questions" } });
    }
    for (const id of application_ids) checkCommission(world, rowOf(tenant, id), sent);
    const undo_until = decision === "approve" ? toIsoOrNull(world.now().getTime() + UNDO_TAKES) : null;
    return { ...forChosen(tenant, sent, (row, version) => decide(world, user, row, version, sent)), undo_until };
  }

  function decideEveryMatch(tenant: Tenant, user: UserRow, sent: SentDecision & EveryMatch) {
    const rows = rowsOf(tenant, sent.filter ?? {});
    if (rows.length > 5000) throw new Refusal(400, "Too many applications", { code: "too_many" });
    const seenAt = Date.parse(sent.as_of ?? "") || 0;
    if (rows.length !== sent.expected_total || rows.some(({ history }) => history.at(-1)!.at > seenAt))
      throw new Refusal(409, "The list has changed", { code: "list_changed" });
    const seen = rows.map((row) => ({ row, version: row.version }));
    const task = startTask(world, { userId: user.id, type: "promoter_applications", durationMs: JOB_TAKES });
    deciding.push(tenant.brandId);
    world.clock.after(JOB_TAKES - SECOND, () => {
      const done = seen.filter(({ row, version }) => !("reason" in decide(world, user, row, version, sent))).length;
      task.outcome = `${done} of ${seen.length} applications ${sent.decision}d`;
      deciding.splice(deciding.indexOf(tenant.brandId), 1);
    });
    return { task_id: task.id };
  }

  for (const scope of ["brand", "event"] as const) {
    const path = `/api/${scope}s/:id/promoter-applications`;
    const openRow = (c: Context) => rowOf(reviewedTenant(c, scope).tenant, c.req.param("applicationId"));

    app.get(path, (c) => {
      const { tenant, user } = reviewedTenant(c, scope);
      const { status = "applied", ...query } = c.req.query();
      const found = searchIn(rowsOf(tenant, query), query, (row) => {
        const applicant = applicantOf(world, row);
        return [nameOf(applicant), applicant.email];
      });
      const having = (wanted: string) => found.filter((row) => row.status === wanted);
      const placeOf = ORDERS[query.sort ?? ""] ?? appliedAtOf;
      const { data, meta } = paged.meta(
        pageOf(
          having(status).toSorted((a, b) => placeOf(a) - placeOf(b)),
          query,
          20,
        ),
      );
      return c.json({
        data: (data as ApplicationRow[]).map((row) => toApplication(world, row)),
        meta: {
          ...meta,
          counts: Object.fromEntries(STATUSES.map((each) => [each, having(each).length])),
          can_approve_for_brand: may(world, user, "brand.manage", tenant.brandId),
          as_of: world.now().toISOString(),
          is_deciding: deciding.includes(tenant.brandId),
        },
      });
    });

    app.get(`${path}/:applicationId`, (c) => c.json({ data: toApplicationDetail(world, openRow(c)) }));

    app.post(`${path}/:applicationId/screening`, (c) => {
      const row = openRow(c);
      queueScreening(world, row);
      return c.json({ data: toApplicationDetail(world, row) });
    });

    app.post(`${path}/decisions`, async (c) => {
      const { tenant, user } = reviewedTenant(c, scope);
      const sent = await readAttributes<SentDecision & Chosen & EveryMatch>(c);
      if (sent.scope === "brand" && !may(world, user, "brand.manage", tenant.brandId))
        throw new Refusal(403, "Only the brand's owners and admins may", { code: "brand_scope_not_allowed" });
      const write = () => (sent.filter ? decideEveryMatch(tenant, user, sent) : decideChosen(tenant, user, sent));
      return c.json({ data: oncePerRequestKey(c, world, write) });
    });

    app.post(`${path}/undo`, async (c) => {
      const { tenant, user } = reviewedTenant(c, scope);
      const sent = await readAttributes<Chosen>(c);
      return c.json({ data: forChosen(tenant, sent, (row, version) => undoApproval(world, user, row, version)) });
    });
  }
}
