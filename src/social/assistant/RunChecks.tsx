import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { queryClient } from "@/kernel/cache/query-client";
import { useWrite } from "@/kernel/form/useWrite";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { assistantSettingsQuery, assistantSummaryQuery } from "./assistant-queries";
import { AssistantSuggestionsService } from "./assistant-receipts";
import { suggestionsPath, type AssistantSummary } from "./assistant-suggestion";
import { useJobName } from "./useJobName";

const LOOKS = 10;
const LOOK_MS = 2000;

/** What waits, and what the assistant has done by itself where it needn't ask. */
const workIn = ({ pending, autoAppliedLast7Days }: AssistantSummary) => pending + autoAppliedLast7Days;

/** Waits until the assistant has found more, for as long as one would look at the page. */
async function hasFoundWork(brandId: string, before: number): Promise<boolean> {
  // Some may be decided meanwhile.
  let least = before;
  for (let look = 0; look < LOOKS; look += 1) {
    await new Promise((resolve) => setTimeout(resolve, LOOK_MS));
    const summary = queryClient.fetchQuery({ ...assistantSummaryQuery(brandId), staleTime: 0 });
    // A look that fails says nothing of the assistant, which is at work.
    const work = await summary.then(workIn, () => least);
    if (work > least) return true;
    least = work;
  }
  return false;
}

/** Lets the assistant look for work at once, one job at a time. */
export function RunChecks({ brandId, summary }: { brandId: string; summary: AssistantSummary }) {
  const { t } = useTranslation("socialAssistant", { keyPrefix: "ready" });
  const jobName = useJobName();
  const { data: settings } = useQuery(assistantSettingsQuery(brandId));
  const run = useWrite({
    async write(job: string, attempt) {
      await AssistantSuggestionsService.runJob(brandId, job, attempt);
      return hasFoundWork(brandId, workIn(summary));
    },
    refreshes: { path: suggestionsPath(brandId) },
    success: (isFound) => t(isFound ? "foundNew" : "nothingNew"),
    failure: t("checkFailed"),
  });
  const jobs = Object.entries(settings?.jobs ?? {}).filter(([, { mode }]) => mode !== "off");
  return (
    <RowMenu
      actions={jobs.map(([job]) => ({ label: jobName(job), onClick: () => run.start(job) }))}
      trigger={
        <Button variant="tertiary" size="sm" isLoading={run.isPending}>
          {t("check")}
        </Button>
      }
    />
  );
}
