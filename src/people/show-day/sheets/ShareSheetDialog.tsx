/*
 * Works in two steps within one component: a form that asks how long the link should last and
 * whether contacts go along, then a modal with the finished address. The address state decides
 * which of the two is drawn. Submitting the form calls onCreate, and the path in its answer sets
 * that state.
 */
import { useId, useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { shareableAddressOf } from "@/kernel/shareable-address";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { CheckboxField, SelectField } from "@/kit/form/fields";
import { FormControl } from "@/kit/form/FormControl";
import { Input } from "@/kit/inputs/Input";
import { useShowDayLabels } from "../../useShowDayLabels";
import type { DaySheetLink } from "./day-sheet-links";

/**
 * In days. The form's initial value of 7 has to stay among these, or the select would start on a
 * value it doesn't offer.
 */
const LIFETIMES = [1, 3, 7, 14, 30];

interface ShareSheetDialogProps {
  /**
   * Must resolve to the new link, as the path is read from its answer.
   */
  onCreate: (days: number, includeContacts: boolean) => Promise<DaySheetLink>;
  onClose: () => void;
}

/** Makes a link to a day sheet, and then shows its address this once. */
export function ShareSheetDialog({ onCreate, onClose }: ShareSheetDialogProps) {
  const { t } = useShowDayLabels();
  const id = useId();
  // Held in this component's state alone, so the address is gone from here once the dialog
  // unmounts.
  const [address, setAddress] = useState<string>();

  // From here on the modal replaces the form. A click beside it doesn't close it, because the
  // address can't be called up again afterwards.
  if (address)
    return (
      <BaseModal
        isOpen
        size="sm"
        title={t("share.title")}
        shouldCloseOnOverlayClick={false}
        onClose={onClose}
        actions={
          <Button variant="tertiary" onClick={onClose}>
            {t("actions.done")}
          </Button>
        }
      >
        <FormControl label={t("share.link")} hint={t("share.onceHint")} htmlFor={id}>
          <div className="tw:flex tw:items-center tw:gap-2">
            <Input id={id} readOnly value={address} onFocus={({ target }) => target.select()} />
            <Clipboard text={address} tooltipText={t("share.copy")} copiedTooltipText={t("share.copied")} />
          </div>
        </FormControl>
      </BaseModal>
    );

  return (
    <FormDialog
      size="sm"
      title={t("share.title")}
      submitLabel={t("share.create")}
      draftName={false}
      isTrifle={() => true}
      initialValues={{ days: 7, includeContacts: false }}
      onSubmit={async ({ days, includeContacts }, { keepEditing }) => {
        // If this rejects, the lines below don't run, so no address is set and the form remains on
        // screen.
        const { path } = await onCreate(days, includeContacts);
        if (path) setAddress(shareableAddressOf(path));
        // The dialog stays to show the address.
        keepEditing();
      }}
      onClose={onClose}
    >
      <p className="tw:m-0 tw:text-ink-soft">{t("share.intro")}</p>
      <SelectField
        name="days"
        label={t("share.expires")}
        options={LIFETIMES.map((value) => ({ value, label: t("share.days", { count: value }) }))}
      />
      <CheckboxField name="includeContacts" label={t("share.includeContacts")} hint={t("share.includeContactsHint")} />
    </FormDialog>
  );
}
