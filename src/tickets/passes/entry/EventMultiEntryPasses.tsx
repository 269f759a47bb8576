/*
 * Loads an event's pass types and shows the page around them: a tab with the issued passes, a tab
 * with the types, and dialogs for adding either. The types are fetched once here and handed to
 * both tables and to the issue dialog. While there are none, the empty state offers the first
 * step, creating a type.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { PageTabs } from "@/kit/tabs/PageTabs";
import { passTypesQuery } from "./entry-passes";
import { IssuePassesDialog, PassTypeDialog } from "./pass-dialogs";
import { PassesTable } from "./PassesTable";
import { PassTypesTable } from "./PassTypesTable";

/** Passes that let named people into an event more than once. */
export function EventMultiEntryPasses() {
  const { t } = useTranslation("events", { keyPrefix: "multiEntryPasses" });
  const eventId = useOpenEvent().id;
  const types = useQuery(passTypesQuery(eventId));
  // One state for both dialogs, so they cannot be open together. A dialog is mounted only while
  // its name is set here, so it starts anew each time it is opened.
  const [dialog, setDialog] = useState<"type" | "issue">();
  const close = () => setDialog(undefined);
  // False while loading and after a failed first load too, so the header buttons appear only once
  // there is a type that a pass can be issued for.
  const hasTypes = !!types.data?.length;

  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      secondaryActions={[hasTypes && { label: t("createPassType"), onClick: () => setDialog("type") }]}
      actions={
        hasTypes && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setDialog("issue")}>
            {t("createNewPass")}
          </Button>
        )
      }
    >
      <LoadState
        of={types}
        empty={
          <EmptyState
            iconName="credentials"
            title={t("noTypes")}
            description={t("noTypesHint")}
            actions={<Button onClick={() => setDialog("type")}>{t("createNewEntryPassType")}</Button>}
          />
        }
      >
        {(passTypes) => (
          <PageTabs
            label={t("title")}
            tabs={[
              {
                value: "passes",
                label: t("existingPasses"),
                content: <PassesTable eventId={eventId} passTypes={passTypes} />,
              },
              {
                value: "types",
                label: t("manageTypes"),
                content: <PassTypesTable eventId={eventId} passTypes={passTypes} />,
              },
            ]}
          />
        )}
      </LoadState>
      {dialog === "type" && <PassTypeDialog eventId={eventId} onClose={close} />}
      {dialog === "issue" && <IssuePassesDialog eventId={eventId} passTypes={types.data ?? []} onClose={close} />}
    </DashboardSectionShell>
  );
}
