/*
 * Lists an event's pre-registration prizes and lets the user add, edit and delete them, each with
 * its own request. The prize held in state drives the dialog: none means closed, one with an empty
 * id means a new prize, and any other is being edited. Saving and deleting both refresh the
 * prizes' path, which is how the list here and other readers of the same query learn of the
 * change.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { asset } from "@/kernel/asset";
import { asListed } from "@/kernel/form/as-listed";
import { changesOf } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { UploadField } from "@/kernel/form/upload-fields";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { labelled } from "@/kit/values/labelled";
import { prizesPath, prizesQuery, type PreRegPrize } from "./pre-registration";

/**
 * The empty id marks a prize that the server doesn't know yet; the dialog's texts and the choice
 * between creating and changing depend on it.
 */
const NEW_PRIZE: PreRegPrize = { id: "", name: "", image: "" };

/**
 * Leaves out the id, which belongs in the path. Both the saved and the typed prize go through here
 * before they are compared, so "Mug " against a saved "Mug" is no change.
 */
const toBody = ({ name, image }: PreRegPrize) => ({ name: name.trim(), image });

/** Each prize is saved by itself, apart from the page's form. */
export function PreRegPrizes({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events", { keyPrefix: "preRegistration" });
  const path = prizesPath(eventId);
  const prizes = useQuery(prizesQuery(eventId));
  // Doubles as the dialog's open state and its initial values.
  const [edited, setEdited] = useState<PreRegPrize>();
  const save = useWrite({
    // The dialog supplies both versions: the values as typed, and the saved prize they are
    // measured against.
    async write({ values, saved }: Record<"values" | "saved", PreRegPrize>, attempt) {
      if (!values.id) return apiClient.post(path, toBody(values), attempt);
      // Only fields that differ are sent, so a new name doesn't write the image again. With
      // nothing changed, undefined is returned and no request goes out.
      const changes = changesOf(toBody(saved), toBody(values));
      return Object.keys(changes).length ? apiClient.patch(`${path}/${values.id}`, changes, attempt) : undefined;
    },
    refreshes: { path },
    success: t("prizeSaved"),
  });
  // The delete buttons call its start with the prize's id. The question it asks first is drawn by
  // remove.dialog, which therefore has to stay in the markup below.
  const remove = useWrite({
    write: (id: string, attempt) => apiClient.delete(`${path}/${id}`, attempt),
    refreshes: { path },
    success: t("prizeDeleted"),
    confirm: {
      title: t("deletePrize"),
      message: t("deletePrizeConfirm"),
      confirmLabel: t("deletePrize"),
      tone: "danger",
    },
  });

  return (
    <Card
      title={t("prizesTitle")}
      rightAction={
        <Button variant="tertiary" startIcon={<Icon name="plus" />} onClick={() => setEdited(NEW_PRIZE)}>
          {t("addNewPrize")}
        </Button>
      }
    >
      <LoadState of={prizes} empty={<EmptyState title={t("noPrizes")} description={t("noPrizesHint")} />}>
        {(rows) => (
          <ul aria-label={t("prizesTitle")} className="tw:grid tw:gap-3 tw:sm:grid-cols-2">
            {rows.map((prize) => (
              <PreRegPrizeCard key={prize.id} prize={prize} onEdit={setEdited} onDelete={remove.start} />
            ))}
          </ul>
        )}
      </LoadState>
      {edited && (
        <FormDialog
          title={t(edited.id ? "editPrize" : "createPrize")}
          submitLabel={edited.id ? undefined : t("createPrize")}
          initialValues={edited}
          now={asListed(prizesQuery(eventId), edited, (saved) => saved)}
          onSubmit={(values, { saved }) => save({ values, saved })}
          onClose={() => setEdited(undefined)}
        >
          <TextField name="name" label={t("prizeName")} required isFirst />
          <UploadField name="image" label={t("prizeImage")} filetype="image" />
        </FormDialog>
      )}
      {remove.dialog}
    </Card>
  );
}

/**
 * Editing passes on the whole prize, because the dialog starts from its values, while deleting
 * needs just the id for the path.
 */
interface PreRegPrizeCardProps {
  prize: PreRegPrize;
  onEdit: (prize: PreRegPrize) => void;
  onDelete: (id: string) => void;
}

/**
 * Every card shows the same two button texts, so the accessible names add the prize's name to tell
 * them apart. The image's alt text is empty because the name stands right beside it.
 */
function PreRegPrizeCard({ prize, onEdit, onDelete }: PreRegPrizeCardProps) {
  // Called without the prefix used above: the words for editing and deleting are the app's general
  // ones.
  const { t } = useTranslation();
  const { id, name, image } = prize;
  return (
    <li className="tw:flex tw:min-w-0 tw:items-center tw:gap-3 tw:rounded-card tw:border tw:border-line tw:p-3">
      <img
        src={image ? asset(image) : "/resources/images/no_img.png"}
        alt=""
        className="tw:size-18 tw:shrink-0 tw:rounded-control tw:object-cover"
      />
      <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-2">
        <span className="tw:font-medium tw:wrap-anywhere">{name}</span>
        <div className="tw:flex tw:gap-2">
          <Button variant="tertiary" size="xs" aria-label={labelled(t("edit"), name)} onClick={() => onEdit(prize)}>
            {t("edit")}
          </Button>
          <Button variant="secondary" size="xs" aria-label={labelled(t("delete"), name)} onClick={() => onDelete(id)}>
            {t("delete")}
          </Button>
        </div>
      </div>
    </li>
  );
}
