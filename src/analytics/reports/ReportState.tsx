import type { ReactNode } from "react";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { ReportPreparingNotice } from "@/kit/status/ReportPreparingNotice";
import { reportProblemOf } from "../report-problem";

interface ReportStateProps<Report> {
  /** What `useQuery` or `usePreparingReportQuery` gives. */
  of: { data?: Report; error: unknown; refetch: () => unknown; preparing?: boolean; preparingTooLong?: boolean };
  texts: {
    loading: string;
    loadError: string;
    /** For a refresh that failed while earlier figures are on screen. */
    stale?: string;
    notAvailable: string;
    notForRole?: string;
  };
  children: (report: Report) => ReactNode;
}

/** A report, or why it isn't there. Figures outlast a failed refresh, but not a refusal. */
export function ReportState<Report>({ of: query, texts, children }: ReportStateProps<Report>) {
  const { data, refetch, preparing } = query;
  const problem = reportProblemOf(query.error);
  if (problem?.isRefusal)
    return <Callout role="status">{(problem.kind === "role" && texts.notForRole) || texts.notAvailable}</Callout>;
  return (
    <>
      {problem && <RefreshFailedAlert message={data ? texts.stale : texts.loadError} onRetry={refetch} />}
      {!problem && preparing && (
        <ReportPreparingNotice showingEarlierFigures={!!data} tooLong={query.preparingTooLong} onCheckAgain={refetch} />
      )}
      {data ? children(data) : !problem && !preparing && <LoadingPanel rows={6} title={texts.loading} />}
    </>
  );
}
