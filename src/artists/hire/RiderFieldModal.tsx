/*
 * Lets the user change one rider field behind a hire list, then has the lists worked out again.
 * The advance is fetched first and the source's section looked up in it; the form opens only once
 * that section is found. Submitting runs two steps in a fixed order, saving the text and then
 * syncing the lists, and they fail differently: a failed save is passed on to the form, while a
 * failed sync keeps the dialog open for another go.
 */
import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { isVersionConflict } from "@/kernel/api/failures";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { notifySuccess } from "@/kernel/store/notices";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { TextAreaField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { advancePath, advanceQuery, advancesPath, type AdvanceSection } from "../advancing";
import { useHireListsFormat } from "../useHireListsFormat";
import type { HireLineSource } from "./hire";
import { useHireListsActions } from "./useHireListsActions";

interface RiderFieldModalProps {
  eventId: string;
  source: HireLineSource;
  actName: string;
  onClose: () => void;
}

/** Changes the text of an act's rider from which a list was made, and has the lists worked out again. */
function useRiderFieldEdit(eventId: string, { advanceId, sectionKey, field }: HireLineSource) {
  const { t } = useHireListsFormat();
  const { sync } = useHireListsActions(eventId);
  const advance = useQuery(advanceQuery(eventId, advanceId ?? ""));
  // Serves both the data of this render and an answer just fetched again; when given undefined it
  // falls back to the render's data.
  const sectionOf = (data = advance.data) => data?.sections.find((each) => each.sectionKey === sectionKey);
  const section = sectionOf();
  // The section is taken as present here because the form that calls this is shown only when there
  // is one.
  const save = useWrite({
    write: ({ text, version }: { text: string; version: number }) =>
      apiClient.patch(`${advancePath(eventId, advanceId!)}/sections/${section!.id}`, {
        fields: { [field]: text },
        expected_version: version,
      }),
    refreshes: { path: advancesPath(eventId) },
    failure: (failure) => t(isVersionConflict(failure) ? "rider.conflict" : "errors.generic"),
  });
  // After a saved text the version in the form may be out of date, and sending it again would be
  // turned down as a conflict.
  const readVersion = async () => sectionOf((await advance.refetch()).data)?.version;
  return { advance, section, save, sync, readVersion };
}

export function RiderFieldModal({ eventId, source, actName, onClose }: RiderFieldModalProps) {
  const { t } = useHireListsFormat();
  const { advance, section, save, sync, readVersion } = useRiderFieldEdit(eventId, source);
  const title = t("rider.title", { name: actName });
  // Once loading is over, a failed request and an advance without this section end in the same
  // warning.
  if (!section)
    return (
      <BaseModal isOpen title={title} onClose={onClose}>
        {advance.isPending ? (
          <LoadingPanel title={t("loading")} />
        ) : (
          <Callout iconName="warning">{t("errors.loadBody")}</Callout>
        )}
      </BaseModal>
    );
  const valuesOf = ({ fields, version }: AdvanceSection) => ({ text: fields[source.field] ?? "", version });
  return (
    <FormDialog
      title={title}
      draftPlace={`rider/${section.id}/${source.field}`}
      submitLabel={t("rider.save")}
      cancelLabel={t("actions.cancel")}
      initialValues={valuesOf(section)}
      conflictTexts={{ message: t("rider.conflict") }}
      onSubmit={async (values, { form, keepEditing }) => {
        // Stands outside the try, so that a failed save never reaches the sync.
        await save(values);
        try {
          await sync();
          notifySuccess(t("rider.saved"));
        } catch {
          // The text is saved, and the lists can be worked out again from here.
          keepEditing();
          // Keeps the old version if none could be read.
          form.set("version", (await readVersion()) ?? values.version);
        }
      }}
      onClose={onClose}
    >
      <p>{t("rider.body")}</p>
      <TextAreaField
        name="text"
        id="hire-rider-text"
        label={t([`rider.fields.${source.field}`, "rider.fields.other"])}
        rows={8}
        isFirst
      />
    </FormDialog>
  );
}
