// Reports that the server works out in the background: it answers "preparing" until they are ready.
import { useQuery, type QueryKey, type UseQueryOptions } from "@tanstack/react-query";
import { useState } from "react";
import { readRecord, toNumberOr } from "@/kernel/api/loose-values";
import { field, parse, UnreadableAnswer } from "@/kernel/api/record";
import { recordQuery, type Read } from "@/kernel/cache/queries";
import { reportProblemOf } from "../report-problem";

interface PreparingMarker {
  kind: "preparing";
  retryAfterSeconds: number;
}

interface PreparingReportState<Report> extends PreparingMarker {
  since: number;
  checkedAt: number;
  lastReady: Report | null;
}

type Cached<Report> = Report | PreparingReportState<Report>;

const TOO_LONG_MS = 300_000;
const SLOW_PACE_MS = 60_000;

export function parsePreparingAnswer(answer: unknown): PreparingMarker | null {
  const { status, retry_after: wait } = readRecord(answer);
  if (status !== "preparing") return null;
  return { kind: "preparing", retryAfterSeconds: Math.min(60, Math.max(5, toNumberOr(wait, 10))) };
}

/** A report at a path; `at` names the field of the answer's `data` that holds it. */
export function reportQuery<Report>({ at, of, ...read }: Read<Report> & { at: string }) {
  const readReport = (content: unknown) => {
    const report = readRecord(content)[at];
    const marker = parsePreparingAnswer(content) ?? parsePreparingAnswer(report);
    if (!marker && !report) throw new UnreadableAnswer(`The answer holds no "${at}".`);
    return marker ?? parse(of, report);
  };
  return recordQuery({ ...read, of: field(readReport) }) as unknown as ReportQuery<Report>;
}

interface ReportQuery<Report> {
  queryKey: QueryKey;
  queryFn: (context: { signal: AbortSignal }) => Promise<Report | PreparingMarker>;
}

type PassedOptions<Report> = Omit<UseQueryOptions<Cached<Report>>, keyof ReportQuery<Report> | "refetchInterval">;

interface Options<Report> extends ReportQuery<Report>, PassedOptions<NoInfer<Report>> {
  /** Whose report it is, such as the event's id. Another tenant's figures never stand in while this one's prepare. */
  tenant: string;
  /** How often a ready report is read again. */
  refetchInterval?: number;
}

const isMarker = (value: unknown): value is PreparingMarker => readRecord(value).kind === "preparing";
const spellOf = <Report>(cached: Cached<Report> | undefined) =>
  isMarker(cached) ? (cached as PreparingReportState<Report>) : undefined;
const isTooLong = ({ since, checkedAt }: PreparingReportState<unknown>) => checkedAt - since >= TOO_LONG_MS;

/** Asks at the server's pace until the report is ready, and meanwhile shows the last one that was. */
export function usePreparingReportQuery<Report>({ queryFn, tenant, refetchInterval, ...options }: Options<Report>) {
  const { data: cached, ...query } = useQuery<Cached<Report>>({
    ...options,
    async queryFn(context) {
      const answer = await queryFn(context);
      if (!isMarker(answer)) return answer;
      const before = context.client.getQueryData<Cached<Report>>(context.queryKey);
      const now = Date.now();
      return { since: now, lastReady: (before as Report) ?? null, ...spellOf(before), ...answer, checkedAt: now };
    },
    refetchInterval({ state }) {
      if (reportProblemOf(state.error)?.isRefusal) return false;
      const spell = spellOf(state.data);
      if (!spell) return refetchInterval ?? false;
      return isTooLong(spell) ? SLOW_PACE_MS : spell.retryAfterSeconds * 1000;
    },
  });

  const problem = reportProblemOf(query.error);
  const spell = problem?.isRefusal ? undefined : spellOf(cached);
  const own = problem?.isRefusal ? undefined : spell ? (spell.lastReady ?? undefined) : (cached as Report | undefined);
  const [shown, setShown] = useState<{ tenant: string; report: Report }>();
  if (own !== undefined && (shown?.report !== own || shown.tenant !== tenant)) setShown({ tenant, report: own });

  return {
    ...query,
    data: own ?? (spell && shown?.tenant === tenant ? shown.report : undefined),
    problem,
    preparing: !!spell,
    preparingTooLong: !!spell && isTooLong(spell),
  };
}
