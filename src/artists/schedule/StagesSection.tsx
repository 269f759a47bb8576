/*
 * Configures the shared list section for stages: their columns, the texts for an empty list and
 * for deleting, and the editor as its form. The list section supplies the callbacks that are
 * spread into `StageEditor`, so their names must match that component's props.
 */
import { useTranslation } from "react-i18next";
import { useColumn } from "@/kernel/lists/columns";
import { StageBadge } from "@/kit/badges/StageBadge";
import { ListSection } from "@/workspace/ListSection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { UnpublishedLineupNotice } from "../UnpublishedLineupNotice";
import { stages, type StageRecord } from "../stages";
import { StageEditor } from "./StageEditor";

export function StagesSection() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "stages" });
  // One permission governs both editing and the notice above the list, so readers without it see
  // neither.
  const { permissions } = useWorkspace();
  const column = useColumn<StageRecord>();
  return (
    <ListSection
      of={stages}
      title={t("title")}
      data-walkthrough="em-stages-table"
      mayEdit={permissions.canManageStages}
      above={permissions.canManageStages && <UnpublishedLineupNotice />}
      empty={{ iconName: "location-pin", title: t("none"), hint: t("noneHint") }}
      add={t("add")}
      form={(stage, does) => <StageEditor stage={stage} {...does} />}
      removal={({ name }) => ({
        title: t("deleteTitle"),
        message: t("deleteMessage", { name }),
        label: t("delete"),
      })}
      columns={[
        {
          key: "name",
          title: t("name"),
          sortable: true,
          width: "minmax(180px, 3fr)",
          // Takes the colour along with the name, so the badge looks the same here as beside the
          // timeline's tracks.
          render: ({ name, color }) => <StageBadge name={name} color={color} labelClassName="tw:text-ink" />,
        },
        column.count("capacity", t("capacity"), { isMobileSummary: true }),
      ]}
    />
  );
}
