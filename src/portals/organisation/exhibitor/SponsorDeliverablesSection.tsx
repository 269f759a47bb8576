/*
 * Shows how many of a sponsor's deliverables are done, as a sentence and a bar, with the results
 * of its link underneath. It takes everything from the data prop and starts no write of its own.
 */
import { Card } from "@/kit/layout/Card";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { LeadLinkResultsPanel } from "@/site/LeadLinkResultsPanel";
import { useLeadLabels } from "@/site/useLeadLabels";
import type { OrganisationSectionProps } from "../sections";
import type { SponsorData } from "./leads";

/** What a sponsor was promised, and how much of it is done. */
export function SponsorDeliverablesSection({ data }: OrganisationSectionProps<SponsorData>) {
  const { t, countLabel } = useLeadLabels();
  const { sponsor, deliverables, link } = data;
  // A total of 0 takes the branch without a bar, which keeps done / total from dividing by zero.
  // With 2 of 3 done, the bar's value is about 66.7.
  const { total, done } = deliverables;
  const title = t("sponsor.title", { name: sponsor.name });
  return (
    <Card
      aria-label={title}
      title={title}
      subtitle={t("sponsor.intro")}
      contentClassName="tw:flex tw:flex-col tw:gap-5"
    >
      <div className="tw:flex tw:flex-col tw:gap-2">
        <h3 className="tw:font-semibold">{t("sponsor.deliverables")}</h3>
        {total > 0 ? (
          <>
            <p>{t("sponsor.done", { done: countLabel(done), total: countLabel(total), count: total })}</p>
            <ProgressBar size="thin" value={(done / total) * 100} ariaLabel={t("sponsor.deliverables")} />
          </>
        ) : (
          <p className="tw:text-ink-soft">{t("sponsor.noDeliverables")}</p>
        )}
      </div>
      <LeadLinkResultsPanel results={link} />
    </Card>
  );
}
