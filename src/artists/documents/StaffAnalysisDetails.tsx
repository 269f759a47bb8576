/*
 * Adds a line of technical details about a document's analysis, shown to effective staff once the
 * analysis has finished and has something to tell. Model, prompt and job appear independently of
 * one another, so a partial record still gives a useful line.
 */
import { useStaffView } from "@/kernel/session/staff-view";
import { useAppSelector } from "@/kernel/store/store";
import { StaffOnlyBadge } from "@/kit/badges/StaffOnlyBadge";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import type { ManagedDocument } from "../documents";

/** How a document was read, for the platform's own staff. It isn't translated. */
export function StaffAnalysisDetails({ analysis }: Pick<ManagedDocument, "analysis">) {
  // The staff view is worked out from the real user in the session, and both hooks run before the
  // early return below, as React requires the same hooks on each render.
  const { effectiveStaff } = useStaffView(useAppSelector((state) => state.auth.realUser));
  const { status, modelVersion, promptVersion, reductoJobId, recoveryAttempts, lastRecoveryAt } = analysis;
  // A missing count is treated as 0, which keeps the comparisons numeric and hides the retry note.
  const retries = recoveryAttempts ?? 0;
  const hasDetails = modelVersion || promptVersion || reductoJobId || lastRecoveryAt || retries > 0;
  if (!effectiveStaff || status !== "analyzed" || !hasDetails) return null;
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-1 tw:border-t tw:border-line tw:pt-3 tw:font-mono tw:text-xs tw:text-ink-faint">
      <StaffOnlyBadge />
      {modelVersion && <span>model {modelVersion}</span>}
      {promptVersion && <span>prompt v{promptVersion}</span>}
      {reductoJobId && (
        <OverlayTrigger tooltip={reductoJobId} trigger={["hover", "focus"]}>
          <button type="button" className="tw:cursor-help">
            reducto {reductoJobId.slice(0, 8)}…
          </button>
        </OverlayTrigger>
      )}
      {retries > 0 && (
        <span className="tw:text-caution">
          recovered after {retries} {retries === 1 ? "retry" : "retries"}
        </span>
      )}
    </div>
  );
}
