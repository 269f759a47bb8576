/*
 * Lets the user type a shop's address and leave for Shopify's consent page. A button first opens
 * the address step, which checks the text, asks about unsaved changes of the surrounding form and
 * only then requests the consent address. The step keeps the typed text in its own state and
 * shares just its problem with that form.
 */
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { useLocation } from "react-router";
import { useOutsideConsent } from "@/kernel/useOutsideConsent";
import { Button } from "@/kit/actions/Button";
import { isComposingKey } from "@/kit/browser/composing";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { FormControl } from "@/kit/form/FormControl";
import { useFirstFocus } from "@/kit/form/TextField";
import { useField, useForm } from "@/kit/form/useForm";
import { Input } from "@/kit/inputs/Input";
import { isShopAddress, requestConsent, type ShopOwner } from "./shopify";

/**
 * One name for the check, the input's id and the label, which have to agree.
 */
const FIELD = "shopify_url";

/** The address is no value of the surrounding form, but while it is wrong that form isn't saved. */
function AddressStep({ owner, onCancel }: { owner: ShopOwner; onCancel: () => void }) {
  const { t } = useTranslation(["common", "marketing"]);
  const { pathname } = useLocation();
  const { isDirty } = useForm();
  const { confirm, dialog } = useConfirm();
  const input = useFirstFocus<HTMLInputElement>(true);
  const [typed, setTyped] = useState("");
  const [isChecked, setChecked] = useState(false);
  const address = typed.trim();
  // Empty or blank text gives "required", "two words" gives the invalid address message, and
  // "lantern" gives false, meaning no problem.
  const problem = address ? !isShopAddress(address) && t("marketing:shopify.invalidUrl") : t("required");
  const { error } = useField(FIELD, () => problem);
  // Takes the user to this input when the form reports its error.
  useEffect(() => {
    if (error) input.current?.focus({ preventScroll: true });
  }, [error, input]);
  // The address is requested only on leaving. `pathname` travels along so that the user can be
  // brought back to this page.
  const consent = useOutsideConsent({
    address: () => requestConsent(owner, address, pathname),
    failure: t("marketing:shopify.connectFailed"),
  });

  async function connect() {
    // Until the first attempt the problem isn't shown on this step's own account.
    setChecked(true);
    if (problem) return input.current?.focus();
    const question = { title: t("unsavedChangesTitle"), message: t("unsavedChangesMessage"), cancelLabel: t("stay") };
    // Leaving the page would lose the form's unsaved edits, so a form with changes needs a
    // confirmed answer first.
    if (!isDirty || (await confirm({ ...question, confirmLabel: t("leave"), tone: "danger" }))) consent.leave();
  }

  const label = t("marketing:shopify.shopifyUrl");
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <FormControl
        data-field-name={FIELD}
        htmlFor={FIELD}
        label={label}
        required
        error={(isChecked && problem) || error}
      >
        <Input
          ref={input}
          id={FIELD}
          name={FIELD}
          inputMode="url"
          autoComplete="off"
          autoCapitalize="none"
          placeholder={label}
          value={typed}
          onChange={({ target }) => {
            setTyped(target.value);
            // Hides the complaint while the user corrects the text, until the next attempt.
            setChecked(false);
          }}
          onKeyDown={(event) => {
            // Enter that ends an input method's composition only accepts the characters, so it
            // must not connect.
            if (event.key !== "Enter" || isComposingKey(event)) return;
            // Otherwise Enter would also submit the surrounding form.
            event.preventDefault();
            void connect();
          }}
        />
      </FormControl>
      <div className="tw:flex tw:justify-end tw:gap-2">
        <Button variant="tertiary" onClick={onCancel}>
          {t("cancel")}
        </Button>
        <Button data-confirms isLoading={consent.isLeaving} onClick={connect}>
          {t("connect")}
        </Button>
      </div>
      {dialog}
    </div>
  );
}

export function ShopifyConnectForm({ owner }: { owner: ShopOwner }) {
  const { t } = useTranslation("marketing", { keyPrefix: "shopify" });
  const [isOpen, setOpen] = useState(false);
  // The step is mounted only while open, so its required address can't hold up the surrounding
  // form before that, and cancelling discards the typed text.
  if (isOpen) return <AddressStep owner={owner} onCancel={() => setOpen(false)} />;
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <p className="tw:text-sm tw:text-ink-soft">{t("intro")}</p>
      <Button variant="tertiary" fitContent onClick={() => setOpen(true)}>
        {t("connectToShopify")}
      </Button>
    </div>
  );
}
