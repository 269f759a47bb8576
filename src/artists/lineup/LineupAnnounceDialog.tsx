/*
 * Asks from when on something is announced: at once, or from a moment on the clock of `timezone`.
 * The field's text is kept as typed, and the moment is worked out from it on each render. `onSave`
 * gets that moment or null; closing afterwards is up to the parent.
 */
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { FormControl } from "@/kit/form/FormControl";
import { fromZonedInputValue, isToCome } from "../event-clock";

interface AnnounceDialogProps {
  count: number;
  timezone: string;
  isSaving: boolean;
  onClose: () => void;
  /** The moment; null for at once. */
  onSave: (announceAt: string | null) => void;
}

export function LineupAnnounceDialog({ count, timezone, isSaving, onClose, onSave }: AnnounceDialogProps) {
  const { t } = useTranslation("eventLineup");
  const id = useId();
  const [when, setWhen] = useState("");
  const [refusal, setRefusal] = useState<string>();
  // Without a moment the second button is off, so an empty field can't be saved as null, which
  // would mean at once.
  const moment = fromZonedInputValue(when, timezone);
  // The picker's own refusal goes before the check for a moment that has passed. Either blocks
  // saving a moment, but not announcing at once.
  const problem = refusal ?? (moment && !isToCome(moment) ? t("announce.past") : undefined);
  return (
    <BaseModal
      isOpen
      size="sm"
      title={t("announce.title", { count })}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" data-confirms disabled={isSaving} onClick={() => onSave(null)}>
            {t("announce.now")}
          </Button>
          <Button data-confirms disabled={!moment || !!problem} isLoading={isSaving} onClick={() => onSave(moment)}>
            {t("announce.save")}
          </Button>
        </>
      }
    >
      <p className="tw:mb-4">{t("announce.body")}</p>
      <FormControl label={t("announce.when", { timezone })} htmlFor={id} error={problem}>
        <DatePicker id={id} value={when} isClearable onChange={setWhen} onRefusal={setRefusal} />
      </FormControl>
    </BaseModal>
  );
}
