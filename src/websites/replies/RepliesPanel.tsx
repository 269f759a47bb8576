/*
 * Lists what visitors sent through a website's forms, with tabs by status, a choice of days and
 * buttons that move a reply to another status. One set of filters drives everything: the tabs and
 * the day pickers write to it, the list is loaded by it, and the download is given it. While a new
 * filter loads, the earlier rows stay in view but can't be used. A reply's buttons go through one
 * shared status update, so they are all blocked while it runs.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { camelCase } from "@/kit/values/camel-case";
import { websiteBuilderFormsDomainsWalkthrough } from "@/kit/walkthrough/definitions/websites";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { PanelProps } from "../editor/panels";
import { isBuiltIn } from "../page/form-questions";
import { submissionsQuery } from "../sites/site-queries";
import type { SiteSubmission } from "../sites/site-records";
import { DownloadReplies } from "./DownloadReplies";
import { NobodyTold } from "./NobodyTold";
import { useSubmissionStatus } from "./useSubmissionStatus";

/**
 * The empty value means no filter on status, and its tab takes its label from "all".
 */
const STATUSES = ["", "new", "read", "archived", "spam"] as const;
/**
 * Maps the status a reply would get to the wording of the button that gives it.
 */
const ACTIONS = { new: "markNew", read: "markRead", archived: "archive", spam: "markSpam" } as const;

/** What visitors have sent with the site's forms. */
export function RepliesPanel({ brandId, site, goTo }: PanelProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "submissions" });
  const { t: common } = useTranslation();
  useWalkthrough(websiteBuilderFormsDomainsWalkthrough, { skipIfActive: true });
  // These starting values are the ones that don't narrow the list; each tab or picker then
  // replaces its own part.
  const replies = useShowMore(submissionsQuery(brandId, site.id), {
    filters: { status: "", from: "", to: "" },
    prefix: "reply-",
  });
  const { updateStatus, isPending } = useSubmissionStatus(brandId, site.id);
  const { filters, setFilters } = replies;
  // True while rows of the earlier filter stand in for those being loaded. The list is then inert
  // and dimmed, and "load more" is hidden, so nobody acts on a reply that may not belong to the
  // new filter. An empty earlier list shows the loading panel, since it says nothing about the new
  // filter.
  const isOutdated = !!replies.data && replies.table.isLoading;
  const loading = <LoadingPanel rows={3} label={t("loading")} />;
  // The download section stays when a filter matches nothing, because its day pickers are the way
  // to widen the days again; it is absent only from a list that is empty without filters. Its key
  // is the site's id, so the chosen form doesn't carry over to another website. A failed load that
  // still has rows gets a notice above them.
  return (
    <div data-walkthrough="website-submissions-panel" className="tw:flex tw:flex-col tw:gap-5">
      <NobodyTold site={site} goTo={goTo} />
      <TabsGroup
        aria-label={t("filterLabel")}
        tabs={STATUSES.map((value) => ({ value, label: t(`filters.${value || "all"}`) }))}
        selectedValue={filters.status}
        onChange={(status) => setFilters({ status })}
      />
      {(replies.isNarrowed || !!replies.data?.length) && (
        <DownloadReplies key={site.id} brandId={brandId} siteId={site.id} filters={filters} onDays={setFilters} />
      )}
      {replies.isError && replies.data && (
        <Callout role="alert" iconName="warning">
          <p>{t("loadError")}</p>
          <Button variant="tertiary" size="xs" isLoading={replies.isFetching} onClick={() => void replies.refetch()}>
            {common("tryAgain")}
          </Button>
        </Callout>
      )}
      <LoadState
        of={replies}
        loading={loading}
        failedTitle={t("loadError")}
        empty={
          isOutdated ? (
            loading
          ) : (
            <EmptyState
              iconName="notes"
              title={t("empty.title")}
              description={t(replies.isNarrowed ? "empty.filtered" : "empty.body")}
            />
          )
        }
      >
        {(rows) => (
          <>
            <ul
              inert={isOutdated}
              className={cn("tw:flex tw:flex-col tw:divide-y tw:divide-line", isOutdated && "tw:opacity-50")}
            >
              {rows.map((reply) => (
                <Reply key={reply.id} reply={reply} isBusy={isPending} onStatus={updateStatus} />
              ))}
            </ul>
            {!isOutdated && <ShowMoreButton of={replies} label={common("loadMore")} />}
          </>
        )}
      </LoadState>
    </div>
  );
}

interface ReplyProps {
  reply: SiteSubmission;
  isBusy: boolean;
  onStatus: (id: string, status: SiteSubmission["status"]) => void;
}

/**
 * Draws one reply, with its sender, answers and buttons for the statuses it doesn't have. Fields
 * may be null, which isn't the same as an empty list: only the empty list is told as "no details".
 * A reply whose one field is its address shows neither answers nor that sentence.
 */
function Reply({ reply, isBusy, onStatus }: ReplyProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "submissions" });
  const { t: words } = useTranslation("websiteBuilder", { keyPrefix: "editor.canvas.form" });
  const format = useFormat();
  const { id, status, formType, email, fields, createdAt } = reply;
  // The address stands above the answers already.
  const answers = (fields ?? []).filter(({ value }) => value !== email);
  // Fields without a label fall back on their name. "event_type" becomes "eventType", a built-in
  // question with a translated label, while a name such as "Seats: how many?" isn't built in and
  // is shown as it was sent.
  const labelOf = (name: string) => (isBuiltIn(camelCase(name)) ? words(camelCase(name)) : name);
  // The address is encoded for the mail link, so a "?" in it can't begin the link's parameters,
  // and its "@" is put back afterwards. The keys of the answers include their place, because two
  // questions may share a label.
  return (
    <li className="tw:flex tw:flex-col tw:gap-2.5 tw:py-4 tw:first:pt-0">
      <div>
        <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:text-sm tw:text-ink-soft">
          {t(`formTypes.${formType}`, { defaultValue: formType })}
          <span>{format.moment(createdAt, { fallback: "" })}</span>
          {status === "new" && <Badge variant="orin" size="small" text={t("newBadge")} />}
        </span>
        {email ? (
          <a
            href={`mailto:${encodeURIComponent(email).replace("%40", "@")}`}
            className="tw:font-medium tw:wrap-anywhere"
          >
            {email}
          </a>
        ) : (
          <span className="tw:text-ink-soft">{t("noEmail")}</span>
        )}
      </div>
      {answers.length > 0 && (
        <DefinitionList className="tw:grid-cols-1 tw:gap-y-2">
          {answers.map(({ label, name, value }, place) => (
            <DefinitionItem key={`${place} ${label || name}`} label={label || labelOf(name)}>
              <span className="tw:whitespace-pre-line">{value}</span>
            </DefinitionItem>
          ))}
        </DefinitionList>
      )}
      {fields?.length === 0 && <p className="tw:text-sm tw:text-ink-soft">{t("noFields")}</p>}
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {(["read", "new", "archived", "spam"] as const)
          .filter((next) => next !== status)
          .map((next) => (
            <Button
              key={next}
              variant="tertiary"
              size="xs"
              data-confirms
              disabled={isBusy}
              onClick={() => onStatus(id, next)}
            >
              {t(`actions.${ACTIONS[next]}`)}
            </Button>
          ))}
      </div>
    </li>
  );
}
