/*
 * Lists the links under which an event's recap is shared and lets the user create and delete them.
 * Reading and both writes use the same path, and each write names it as what to refresh, which
 * brings the table up to date. Creating goes through a form dialog, deleting through a
 * confirmation.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { Badge } from "@/kit/badges/Badge";
import { SelectField, ToggleField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { toWebAddress } from "@/kit/values/web-address";
import { eventRecapWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { apiClient } from "@/kernel/api/api-client";
import { failureStatus } from "@/kernel/api/failures";
import { toSnakeCase } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { linkAddressOf } from "@/kernel/shareable-address";
import { linksPath, recapLinksQuery, type RecapLink } from "./recap";

const { anchors } = eventRecapWalkthrough;
const LIFETIMES = [7, 30, 90, 365];
/**
 * These are the form's starting values and also give the draft its type. The 30 has to be one of
 * LIFETIMES, or the select would start without a matching option. Revenue stays out of a link
 * unless the user switches it on.
 */
const NEW_LINK = { includeRevenue: false, expiresInDays: 30 };

export function RecapLinks({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events", { keyPrefix: "recap.links" });
  const format = useFormat();
  const [isCreating, setCreating] = useState(false);
  const path = linksPath(eventId);
  const links = useQuery(recapLinksQuery(eventId));
  const create = useWrite({
    // The draft's names are turned into the server's, so includeRevenue is sent as
    // include_revenue.
    write: (draft: typeof NEW_LINK, attempt) => apiClient.post(path, toSnakeCase(draft), attempt),
    refreshes: { path },
    success: t("created"),
  });
  const remove = useWrite({
    write: ({ id }: RecapLink, attempt) =>
      apiClient.delete(`${path}/${id}`, attempt).catch((failure: unknown) => {
        // A 404 means that the link is already gone, perhaps deleted by somebody else in the
        // meantime. That is what the user wanted, so it counts as a success and the list is
        // refreshed. Any other failure is thrown on.
        if (failureStatus(failure) !== 404) throw failure;
      }),
    refreshes: { path },
    success: t("deleted"),
    confirm: { title: t("deleteTitle"), message: t("deleteBody"), confirmLabel: t("delete"), tone: "danger" },
  });

  const columns: DataTableColumn<RecapLink>[] = [
    {
      key: "sharePath",
      title: t("link"),
      width: "minmax(220px, 3fr)",
      isMobileSummary: true,
      render: ({ sharePath }) => <LinkAddress path={sharePath} copyLabel={t("copy")} />,
    },
    { key: "includeRevenue", title: t("revenue"), render: (link) => t(link.includeRevenue ? "shown" : "hidden") },
    { key: "createdAt", title: t("createdOn"), render: ({ createdAt }) => format.day(createdAt) },
    {
      key: "expiresAt",
      title: t("expiresOn"),
      // An expired link keeps its row, with a badge in place of the date, and can still be deleted
      // from the menu.
      render: (link) => (link.expired ? <Badge text={t("expired")} variant="silver" /> : format.day(link.expiresAt)),
    },
  ];

  // The row menu only starts the deletion. The question comes from remove.dialog, which has to
  // stay rendered here, or the user would have nothing to confirm. The new link's dialog is opened
  // and closed by isCreating.
  return (
    <Card
      title={t("title")}
      subtitle={t("subtitle")}
      data-walkthrough={anchors.share}
      rightAction={
        <Button data-walkthrough={anchors.create} onClick={() => setCreating(true)}>
          {t("create")}
        </Button>
      }
    >
      <LoadState of={links} empty={<p className="tw:text-sm tw:text-ink-soft">{t("empty")}</p>}>
        {(rows) => (
          <DataTable
            aria-label={t("title")}
            columns={columns}
            data={rows}
            getRowId={({ id }) => id}
            rowMenu={(link) => [{ label: t("delete"), variant: "danger", onClick: () => remove.start(link) }]}
          />
        )}
      </LoadState>
      <FormDialog
        isOpen={isCreating}
        title={t("create")}
        submitLabel={t("create")}
        size="sm"
        initialValues={NEW_LINK}
        onSubmit={create}
        onClose={() => setCreating(false)}
      >
        <SelectField
          name="expiresInDays"
          label={t("lifetime")}
          options={LIFETIMES.map((count) => ({ value: count, label: t("days", { count }) }))}
        />
        <ToggleField name="includeRevenue" label={t("includeRevenue")} hint={t("includeRevenueHint")} />
      </FormDialog>
      {remove.dialog}
    </Card>
  );
}

function LinkAddress({ path, copyLabel }: { path: string; copyLabel: string }) {
  // An empty path stops here and isn't made into an address. The dash below then stands for a link
  // that can't be opened or copied.
  const address = path && toWebAddress(linkAddressOf("recap", path));
  if (!address) return "—";
  return (
    <span className="tw:flex tw:min-w-0 tw:items-center tw:gap-2">
      <a href={address} target="_blank" rel="noreferrer" className="tw:link tw:truncate">
        {address}
      </a>
      <Clipboard text={address} ariaLabel={copyLabel} className="tw:touch-area tw:shrink-0" />
    </span>
  );
}
