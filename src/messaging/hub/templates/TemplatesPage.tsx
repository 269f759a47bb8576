/*
 * Lists a brand's templates page by page, by tab and status, with the actions that each card
 * offers. `usePagedList` holds filters, search and paging; the rows it loads are parted into the
 * brand's own and the starters, and one helper draws both groups. Cards start three kinds of
 * write: a new message from the template, a duplicate or switch, and a delete that asks first.
 * Text templates are edited in a dialog kept in local state, the others on the editor's route.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { FilterBar } from "@/kit/table/FilterBar";
import { Pagination } from "@/kit/table/Pagination";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useMessagingPaths } from "../design-editor-slot";
import type { MessagingTemplate } from "../messaging-records";
import { MessagingHubLayout } from "../MessagingHubLayout";
import { useHasPreviousPages } from "../../use-messaging-access";
import { useNewMessageActions } from "../campaign-service";
import { GIFT_KIND } from "./template-rules";
import { fetchTemplate, templateDraftOf, templatePath, templatesQuery } from "./template-service";
import { TemplateCard, TemplateGrid } from "./TemplateCard";
import { TemplateDialog } from "./TemplateDialog";

/**
 * Keys are the values of the `show` filter, values are translation keys. The tabs appear in the
 * order written here.
 */
const TABS = { email: "emails", sms: "texts", [GIFT_KIND]: "giftCertificates" };
/**
 * Each key is also the last step of the request's path and, through `keyof typeof DONE`, a
 * permitted action: "disable" posts to a path ending in `disable` and reports "switchedOff".
 */
const DONE = { duplicate: "duplicated", enable: "switchedOn", disable: "switchedOff" };

export function TemplatesPage({ brandId }: { brandId: string }) {
  const { t } = useTranslation("messaging", { keyPrefix: "templates" });
  const navigate = useNavigate();
  const { basePath, event } = useMessagingPaths(brandId);
  const templates = usePagedList(templatesQuery(brandId, event?.id), {
    filters: { show: "email", status: "" },
    pageSize: 24,
  });
  const { show, status } = templates.filters;
  const { search } = templates.filterBar;
  const { page, pageSize, total, onPageChange } = templates.table.serverMode;
  // Undefined keeps the dialog closed, `{ channel: "sms" }` opens it for a new text, and a whole
  // row opens it for editing. The `id` decides which title it gets.
  const [edited, setEdited] = useState<Partial<MessagingTemplate>>();
  const hasPreviousPages = useHasPreviousPages();
  // The default steps in when a template has no event: the page's own event is tried next, then
  // the brand. A template of event 7 leads to `/event/7/email-templates/classic` even from the
  // brand's page.
  const previousPage = (eventId = event?.id) =>
    `${eventId ? `/event/${eventId}` : `/brand/${brandId}`}/email-templates/classic`;

  const { fromTemplate } = useNewMessageActions(brandId, event?.id);
  // Takes just the id from the row, since the message needs the content that `fetchTemplate`
  // loads.
  const start = useWrite({
    write: async ({ id }: MessagingTemplate) => fromTemplate(await fetchTemplate(brandId, id)),
  });
  // Common to the writes that change a template. Both send the version that the row was loaded
  // with, so a `version_conflict` is reported as a teammate's change.
  const shared = {
    refreshes: { path: templatePath(brandId) },
    failure: { version_conflict: t("changedByTeammate") },
  };
  // Its input is a copy of the row with an action added, so it can't be compared with a row by
  // identity. That is why cards take `busy` from `start` and only `isPending` from here.
  const act = useWrite({
    ...shared,
    write: ({ id, version, action }: MessagingTemplate & { action: keyof typeof DONE }, attempt) =>
      apiClient.post(templatePath(brandId, id, action), { version }, attempt),
    success: (_, { action, name }) => t(DONE[action], { name }),
  });
  const remove = useWrite({
    ...shared,
    // The version travels as a query parameter here, added to whatever options `attempt` carries.
    write: ({ id, version }: MessagingTemplate, attempt) =>
      apiClient.delete(templatePath(brandId, id), { ...attempt, params: { version } }),
    confirm: ({ name }) => ({
      title: t("deleteTitle"),
      message: t("deleteMessage", { name }),
      confirmLabel: t("delete"),
      tone: "danger",
    }),
    success: t("deleted"),
  });

  // Gift certificate templates get no `onUse`, so no message can be started from their cards. Ids
  // are encoded because they become one step of the editor's path.
  const cardsOf = (rows: MessagingTemplate[]) => (
    <TemplateGrid>
      {rows.map((template) => (
        <TemplateCard
          key={template.id}
          template={template}
          busy={start.pendingInput === template}
          disabled={start.isPending || act.isPending}
          onUse={show === GIFT_KIND ? undefined : () => start.start(template)}
          onEdit={() =>
            template.channel === "sms"
              ? setEdited(template)
              : void navigate(`${basePath}/templates/${encodeURIComponent(template.id)}`)
          }
          onOpenUploaded={hasPreviousPages ? () => void navigate(previousPage(template.event?.id)) : undefined}
          onDuplicate={() => act.start({ ...template, action: "duplicate" })}
          onSwitch={() => act.start({ ...template, action: template.enabled ? "disable" : "enable" })}
          onDelete={() => remove.start(template)}
        />
      ))}
    </TemplateGrid>
  );
  const isGift = show === GIFT_KIND;
  // The narrowest reason wins: a search without matches says so even while the switched-off filter
  // is on. The text serves an empty list as well as an empty first group.
  const emptyText = search.value
    ? "noMatches"
    : status
      ? "switchedOffEmpty"
      : isGift
        ? "giftCertificatesEmpty"
        : "yoursEmpty";

  // Changing tabs also clears the status. The text tab has no status control, so an "off" carried
  // over from the e-mail tab would go on filtering with nothing there to undo it.
  return (
    <MessagingHubLayout
      title={t("title")}
      subtitle={t("subtitle")}
      secondaryActions={[show === "email" && hasPreviousPages && { label: t("uploadHtml"), to: previousPage() }]}
      actions={
        show === "sms" ? (
          <Button startIcon={<Icon name="plus" />} onClick={() => setEdited({ channel: "sms" })}>
            {t("newSms")}
          </Button>
        ) : (
          <Button
            startIcon={<Icon name="plus" />}
            as={Link}
            to={`${basePath}/templates/new${isGift ? `?kind=${GIFT_KIND}` : ""}`}
          >
            {t(isGift ? "newGiftCertificate" : "newEmail")}
          </Button>
        )
      }
    >
      <TabsGroup
        aria-label={t("channelLabel")}
        tabs={Object.entries(TABS).map(([value, label]) => ({ value, label: t(label) }))}
        selectedValue={show}
        onChange={(next) => templates.setFilters({ show: next, status: "" })}
      />
      <FilterBar
        search={{ ...search, placeholder: t("search") }}
        activeCount={status ? 1 : 0}
        end={
          show !== "sms" && (
            <TabsGroup
              aria-label={t("statusLabel")}
              tabs={[
                { value: "", label: t("inUse") },
                { value: "off", label: t("switchedOffFilter") },
              ]}
              selectedValue={status}
              onChange={(next: string) => templates.setFilters({ status: next })}
            />
          )
        }
      />
      <LoadState
        of={templates}
        failedTitle={t("loadFailed")}
        empty={<EmptyState iconName="email-templates" description={t(emptyText)} />}
      >
        {(rows) => {
          // Splits the rows of the current page only; both groups share one total and one
          // pagination, so a page may hold rows of just one group.
          const [own, starters] = [
            rows.filter((row) => row.source === "brand"),
            rows.filter((row) => row.source === "starter"),
          ];
          // The first heading stays on page 1 even without own templates, with the empty text as
          // its subtitle. A later page that holds only starters leaves it out.
          return (
            <>
              {(own.length > 0 || page === 1) && (
                <SectionHeader title={t("yoursTitle")} subtitle={own.length ? undefined : t(emptyText)} />
              )}
              {own.length > 0 && cardsOf(own)}
              {starters.length > 0 && <SectionHeader title={t("startersTitle")} subtitle={t("startersIntro")} />}
              {starters.length > 0 && cardsOf(starters)}
              {total > pageSize && (
                <Pagination current={page} total={Math.ceil(total / pageSize)} onChange={onPageChange} />
              )}
            </>
          );
        }}
      </LoadState>
      {remove.dialog}
      {edited && (
        <TemplateDialog
          brandId={brandId}
          title={t(edited.id ? "editTitle" : "newSms")}
          draft={templateDraftOf(edited)}
          event={edited.event ?? event}
          onClose={() => setEdited(undefined)}
        />
      )}
    </MessagingHubLayout>
  );
}
