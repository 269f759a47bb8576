/*
 * Asks for one address and stays open until it is accepted. Enter and the apply button both run
 * `apply`, which hands the trimmed text to `onApply`: a message in return is shown as the field's
 * error, none closes the line. The draft, the refusal and the busy state live here and go when the
 * owner unmounts it.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { isComposingKey } from "../browser/composing";
import { FormControl } from "../form/FormControl";
import { Input } from "../inputs/Input";
import { useEscape } from "../browser/useEscape";

interface AddressBarProps {
  label: string;
  initial?: string;
  /** Answers with a message when the address can't be used. */
  onApply: (address: string) => Promise<string | undefined> | string | undefined;
  /**
   * Takes the place of cancelling on the second button. `onClose` isn't called after it, so the
   * owner has to close the line itself.
   */
  onRemove?: () => void;
  onClose: () => void;
}

/** The line under the toolbar that asks for the address of a link or a player. */
export function AddressBar({ label, initial = "", onApply, onRemove, onClose }: AddressBarProps) {
  const { t } = useTranslation();
  const [address, setAddress] = useState(initial);
  const [refusal, setRefusal] = useState<string>();
  const [isBusy, setBusy] = useState(false);
  useEscape(true, onClose);

  async function apply(): Promise<void> {
    // The input still takes Enter while an answer is awaited; without this the same address could
    // be applied twice.
    if (isBusy) return;
    setBusy(true);
    const message = await onApply(address.trim());
    setBusy(false);
    setRefusal(message);
    if (!message) onClose();
  }

  return (
    <FormControl error={refusal} className="tw:border-b tw:border-line tw:p-1.5">
      <div className="tw:flex tw:gap-1.5">
        <Input
          // oxlint-disable-next-line jsx-a11y/no-autofocus -- the user has just asked for this line
          autoFocus
          size="sm"
          inputMode="url"
          aria-label={label}
          placeholder={label}
          value={address}
          onChange={(event) => setAddress(event.target.value)}
          onKeyDown={(event) => {
            if (event.key !== "Enter" || isComposingKey(event)) return;
            // Keeps Enter from also submitting a form around the editor.
            event.preventDefault();
            void apply();
          }}
        />
        <Button size="sm" className="tw:shrink-0" isLoading={isBusy} onClick={apply}>
          {t("apply")}
        </Button>
        <Button size="sm" className="tw:shrink-0" variant="tertiary" onClick={onRemove ?? onClose}>
          {t(onRemove ? "richText.removeLink" : "cancel")}
        </Button>
      </div>
    </FormControl>
  );
}
