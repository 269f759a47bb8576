/*
 * Runs the actions of an event's add-on list and renders the one dialog that an action may need.
 * `run` either starts a write at once, for activation, or stores the action in `open`, from which
 * `dialog` picks the form, the variant modal or a confirmation. Confirmed actions go through the
 * mutations and then clear `open`. `switching` runs beside this and lists the rows whose active
 * state is being written.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { whenWanted } from "@/kernel/when-wanted";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { showToast } from "@/kit/popups/toast";
import { labelled } from "@/kit/values/labelled";
import type { AddOn, AddOnEntry } from "../add-on";
import { useAddonMutations } from "../inventory-queries";

/**
 * Imported dynamically, so the form's code isn't pulled in by a static import of the add-on list.
 */
const AddOnFormDialog = whenWanted(async () => (await import("./AddOnFormDialog")).AddOnFormDialog);
const EditAddOnVariantModal = whenWanted(async () => (await import("./EditAddOnVariantModal")).EditAddOnVariantModal);

export type AddOnAction =
  | { name: "create" }
  | { name: "edit" | "activate" | "deactivate" | "delete"; addOn: AddOnEntry }
  /** Without a variant it adds one. */
  | { name: "editVariant"; addOn: AddOnEntry; variant?: AddOn }
  | { name: "deleteVariant"; addOn: AddOnEntry; variant: AddOn };

/** What can be done with an event's add-ons, and the dialogs that it takes. The section places `dialogs` in its output. */
export function useAddOnActions(eventId: string, addOns: AddOnEntry[]) {
  const { t } = useTranslation("events");
  // Holds a single action, so at most one dialog is open; undefined means none.
  const [open, setOpen] = useState<AddOnAction>();
  // A list, because a second row can be switched while the first is still being written.
  const [switching, setSwitching] = useState<AddOnEntry[]>([]);
  const { updateAddonMutation: update, deleteAddonMutation: remove } = useAddonMutations(eventId);
  const close = () => setOpen(undefined);

  // Resolves even when the write fails, since the failure is caught. The deactivation question
  // therefore closes in both cases.
  async function setActive(addOn: AddOnEntry, active: boolean) {
    setSwitching((others) => [...others, addOn]);
    // The write shows its failure.
    await update({ addonId: addOn.id, isGroup: addOn.isGroup, payload: { active } }).catch(() => {});
    // Takes the list as it is after the wait, so rows added meanwhile stay. It removes the very
    // object that was added above.
    setSwitching((all) => all.filter((other) => other !== addOn));
  }

  // Works for add-ons, groups and variants alike, as the id and `isGroup` come from the row
  // itself. The toast appears only on success, but the question closes either way.
  async function deleteRow({ id, isGroup }: AddOn, toldWhenGone: string) {
    const isGone = await remove({ addonId: id, isGroup }).then(
      () => true,
      () => false,
    );
    if (isGone) showToast(t(toldWhenGone));
    close();
  }

  // Reads `open` for its tone: a deactivation can be undone and looks neutral, anything else asked
  // here is a deletion. It stays open and loading until `onConfirm` has finished and closed it.
  const question = (name: string, message: string, confirmLabel: string, onConfirm: () => unknown) => (
    <ConfirmModal
      isOpen
      title={t("common:areYouSure")}
      tone={open?.name === "deactivate" ? "default" : "danger"}
      confirmLabel={t(confirmLabel)}
      isLoading={update.isPending || remove.isPending}
      onConfirm={onConfirm}
      onClose={close}
    >
      <p className="tw:mb-2 tw:font-medium tw:wrap-anywhere tw:text-ink">{name}</p>
      {t(message)}
    </ConfirmModal>
  );

  function dialog() {
    switch (open?.name) {
      case "create":
      case "edit":
        // Creating and editing share this dialog; only an edit passes the row as the starting
        // values. The whole list goes along so that taken names can be refused.
        return (
          <AddOnFormDialog
            isOpen
            eventId={eventId}
            mode={open.name}
            initialValues={open.name === "edit" ? open.addOn : null}
            existingAddons={addOns}
            onSaved={() => showToast(t(open.name === "edit" ? "addons.updated" : "addons.created"))}
            onClose={close}
          />
        );
      case "deactivate":
        return question(open.addOn.name, "addons.deactivateConfirm", "common:deactivate", () =>
          setActive(open.addOn, false).then(close),
        );
      case "delete":
        return question(open.addOn.name, "addons.deleteConfirm", "common:delete", () =>
          deleteRow(open.addOn, "addons.deleted"),
        );
      case "deleteVariant":
        return question(
          labelled(open.addOn.name, open.variant.name),
          "addons.deleteVariantConfirm",
          "common:delete",
          () => deleteRow(open.variant, "addons.variantDeleted"),
        );
      case "editVariant":
        return <EditAddOnVariantModal eventId={eventId} group={open.addOn} variant={open.variant} onClose={close} />;
      // Reached when nothing is open. "activate" would land here too, but `run` never stores it.
      default:
        return null;
    }
  }

  return {
    // Activation asks nothing and is not awaited; `setActive` handles its own failure, so no
    // rejection is lost.
    run: (action: AddOnAction) => (action.name === "activate" ? void setActive(action.addOn, true) : setOpen(action)),
    // Compares keys instead of objects, so a row stays marked as switching when the list is loaded
    // again and brings a new object for it.
    isSwitching: (addOn: AddOnEntry) => switching.some(({ key }) => key === addOn.key),
    dialogs: dialog(),
  };
}
