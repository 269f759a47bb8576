/*
 * Shows BaseModal in each of its sizes, together with a confirmation and toasts. One button per
 * size opens the same venue form, and the size state decides both whether that dialog is open and
 * how wide it is. The confirmation from useConfirm is rendered beside the form's dialog, so it can
 * be asked from the page as well as from within the form.
 */
import { useState } from "react";
import { BaseModal, type BaseModalProps } from "./BaseModal";
import { Button } from "../actions/Button";
import { DatePicker } from "../date-picker/DatePicker";
import { FormControl } from "../form/FormControl";
import { Input } from "../inputs/Input";
import { Select, type SelectOption } from "../select/Select";
import { showToast } from "../popups/toast";
import { useConfirm } from "./useConfirm";

/**
 * The literal types that "as const" keeps are what lets setSize accept an entry; plain strings
 * wouldn't fit BaseModal's size.
 */
const sizes = ["sm", "md", "lg", "xl", "full"] as const;
const countries = ["Austria", "Denmark", "France", "Ireland", "Norway", "Portugal", "Spain"];
/**
 * The country's name serves as both label and value, so the names must differ from one another.
 */
const options: SelectOption[] = countries.map((label) => ({ label, value: label }));

export default function BaseModalExample() {
  // Undefined means closed, so no separate flag can disagree with the size. Pressing "lg" stores
  // "lg" and opens the dialog; close stores undefined.
  const [size, setSize] = useState<BaseModalProps["size"]>();
  // This and the opening time live outside the dialog, so the choices are still there when it is
  // opened again.
  const [country, setCountry] = useState<SelectOption | null>(null);
  const [opens, setOpens] = useState("");
  const { confirm, dialog } = useConfirm();
  const close = () => setSize(undefined);
  // Runs for the Remove… button and for the form's Save. It leaves size alone, so after Save the
  // form is still open behind the answer.
  const remove = async () => {
    const isSure = await confirm({
      title: "Remove this ticket type?",
      message: "Guests who hold one keep it.",
      confirmLabel: "Remove",
      tone: "danger",
    });
    // Waits for the answer first, as text and tone both depend on it. autoClose is off, so the
    // toast doesn't vanish before Undo can be tried.
    showToast(isSure ? "Ticket type removed" : "Nothing changed", isSure ? "success" : "warning", {
      autoClose: false,
      action: { label: "Undo", onClick: () => showToast("Back again") },
    });
  };
  return (
    <div className="tw:flex tw:flex-wrap tw:gap-2">
      {sizes.map((one) => (
        <Button key={one} variant="tertiary" onClick={() => setSize(one)}>
          {one}
        </Button>
      ))}
      <Button variant="secondary" onClick={remove}>
        Remove…
      </Button>
      <Button variant="tertiary" onClick={() => showToast("The server didn’t answer. Please try again.", "error")}>
        Fail
      </Button>
      <BaseModal
        isOpen={size !== undefined}
        size={size}
        onClose={close}
        title="New venue"
        actions={
          <>
            <Button variant="tertiary" onClick={close}>
              Cancel
            </Button>
            <Button onClick={remove}>Save</Button>
          </>
        }
      >
        <div className="tw:flex tw:flex-col tw:gap-4">
          <FormControl label="Name" htmlFor="venue" required>
            <Input id="venue" data-autofocus />
          </FormControl>
          <Select label="Country" isDropdownSearchable options={options} value={country} onChange={setCountry} />
          <FormControl label="Opens" htmlFor="opens">
            <DatePicker id="opens" value={opens} onChange={setOpens} />
          </FormControl>
        </div>
      </BaseModal>
      {dialog}
    </div>
  );
}
