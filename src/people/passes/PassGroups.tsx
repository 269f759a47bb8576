/*
 * Lists the groups of passes and lets them be added, edited and removed. ListSection does the work
 * from the collection, the columns and the form it is given, and asks for the removal wording by
 * group, which differs for a group of an organisation that already has named passes.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useColumn } from "@/kernel/lists/columns";
import { TextField } from "@/kit/form/TextField";
import { ListSection } from "@/workspace/ListSection";
import { useCollection } from "@/workspace/useCollection";
import { passGroups, type PassGroup } from "../passes";
import { usePassesLabels } from "../usePassesLabels";
import { usePassSetup } from "./pass-setup";
import { PassGroupFields } from "./PassGroupFields";

/** Passes that are planned together, such as those of an outside team. */
export function PassGroups() {
  const { t, format } = usePassesLabels();
  // The cutoff is written in the time zone of the event, so readers elsewhere see the same moment.
  const { timezone: timeZone } = useOpenEvent();
  const { typeOf } = usePassSetup();
  const column = useColumn<PassGroup>();
  return (
    <ListSection
      of={passGroups}
      title={t("title")}
      empty={{ iconName: "team", title: t("groups.empty"), hint: t("groups.hint") }}
      add={t("groups.add")}
      initialSort={{ key: "name", direction: "asc" }}
      form={(group, { onClose }) => <PassGroupForm group={group} onClose={onClose} />}
      removal={({ name, organisationId, named }) => ({
        title: t("groups.deleteTitle", { name }),
        message: t(organisationId && named ? "groups.deleteOrganisationBody" : "groups.deleteBody"),
      })}
      columns={[
        { key: "name", title: t("fields.name"), sortable: true, width: "minmax(180px, 3fr)", isPrimaryTextColor: true },
        { key: "type", title: t("fields.type"), sortable: true, value: (group) => typeOf(group)?.name },
        {
          key: "named",
          title: t("views.passes"),
          sortable: true,
          isMobileSummary: true,
          width: "minmax(130px, 1fr)",
          // Only null means that there is no limit. With 12 named and a quota of 20 both numbers
          // are shown; with null just the 12.
          render: ({ named, quota }) =>
            quota === null ? t("groups.noLimit", { count: named }) : t("groups.named", { named, quota }),
        },
        column.moment("cutoffAt", t("groups.cutoff"), {
          render: ({ cutoffAt }) => format.moment(cutoffAt, { timeZone }),
        }),
      ]}
    />
  );
}

/**
 * Without a group it adds one, and the title and submit label say so. The count of named passes is
 * then undefined, which the fields take as 0; from 1 upwards the type field gets a different
 * label.
 */
function PassGroupForm({ group, onClose }: { group: PassGroup | undefined; onClose: () => void }) {
  const { t } = usePassesLabels();
  return (
    <FormDialog
      {...useCollection(passGroups).formOf(group)}
      title={t(group ? "groups.edit" : "groups.add")}
      submitLabel={group ? undefined : t("groups.add")}
      onClose={onClose}
    >
      <TextField name="name" label={t("fields.name")} required isFirst />
      <PassGroupFields named={group?.named} />
    </FormDialog>
  );
}
