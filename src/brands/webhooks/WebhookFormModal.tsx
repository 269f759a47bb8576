/*
 * Shows the dialog that adds or edits a webhook, and reconciles an edit with what somebody else
 * saved meanwhile. `submit` writes against `base`: a 409 offers a reload, which merges the newer
 * copy into the form, and a 404, or a reload that no longer finds the webhook, turns the dialog
 * into one that adds it again. `notice` carries what the user must know of this, and the fields
 * look at `base` to decide which saved values to accept or keep on offer.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus } from "@/kernel/api/failures";
import { appConfig } from "@/kernel/config";
import { FormDialog } from "@/kernel/form/FormDialog";
import { claimFailure } from "@/kernel/form/untold-failures";
import type { Submission } from "@/kernel/form/useFormState";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { RadioField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm, type FormHandle } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { useWebhookWrite, withWebhook } from "./useWebhookWrite";
import { addressProblem, formatsOf, inputOf, mergeWebhookEdit, NEW_WEBHOOK, NOTIFICATION_TYPES } from "./webhook";
import type { Webhook, WebhookInput, WebhookScope } from "./webhook";
import { WebhooksApi, webhooksQuery, type WebhookOwner } from "./webhooks-api";

interface Props {
  owner: WebhookOwner;
  /** Without one, the dialog adds a webhook. */
  webhook?: Webhook;
  onClose: () => void;
}

export function WebhookFormModal({ owner, webhook, onClose }: Props) {
  const { t } = useTranslation("webhooks");
  const client = useQueryClient();
  /** What the form's values are an edit of. A reload moves it on, or finds it gone. */
  const [base, setBase] = useState(webhook);
  const [notice, setNotice] = useState<{ lines: string[]; canReload?: boolean }>();
  const [isReloading, setReloading] = useState(false);

  const save = useWebhookWrite(owner, {
    action: "save",
    // `base` decides here and not `webhook`, which is still set after the webhook was found
    // deleted. Once `base` is cleared, the same form creates.
    write: (input: WebhookInput, attempt) =>
      base ? WebhooksApi.updateWebhook(base, input) : WebhooksApi.createWebhook(owner, input, attempt),
    patch: withWebhook,
    success: t(base ? "toast.saved" : "toast.added"),
  });

  /** Goes on as a form that adds the webhook again. */
  function recover({ values, set }: FormHandle<WebhookInput>, gone: Webhook) {
    // The saved address is known only in part and hasn't been typed anew. A new webhook needs a
    // whole one, so the field is emptied and the notice asks for it.
    const lacksAddress = gone.urlIsPartial && values.url === gone.url;
    if (lacksAddress) set("url", "");
    setBase(undefined);
    setNotice({ lines: [t(lacksAddress ? "errors.deletedWhileEditingEnterAddress" : "errors.deletedWhileEditing")] });
  }

  function merge(form: FormHandle<WebhookInput>, opened: Webhook, theirs: Webhook) {
    // Takes three versions: what the form holds now, the copy it was opened with, and the copy
    // that is saved now. Comparing both sides with the opened copy is what tells whose change a
    // value is.
    const merged = mergeWebhookEdit(form.values, opened, theirs, theirs.urlIsPartial);
    // A finding that doesn't apply leaves something other than a string here, which the filter
    // drops.
    const lines = [
      merged.bothChanged && t("errors.changedSameSetting"),
      merged.hiddenAddressMayHaveChanged && t("errors.hiddenAddressMayHaveChanged"),
      merged.teammateAddress && t("errors.teammateChangedAddress", { address: merged.teammateAddress }),
    ].filter((line) => typeof line === "string");
    form.patch(merged.values);
    // The next save is made against their copy, and a further collision is compared with it rather
    // than with the one first opened.
    setBase(theirs);
    // With nothing to tell, the notice that offered the reload goes away.
    setNotice(lines.length ? { lines } : undefined);
  }

  async function reload(form: FormHandle<WebhookInput>, opened: Webhook) {
    setReloading(true);
    // A `staleTime` of 0 asks the API even when the cached list is fresh. A failed read becomes
    // undefined, which must be kept apart from an empty list: the empty one proves that the
    // webhook is gone, the other proves nothing and offers another reload.
    const all = await client.fetchQuery({ ...webhooksQuery(owner), staleTime: 0 }).catch(() => undefined);
    setReloading(false);
    if (!all) return setNotice({ lines: [t("errors.connection")], canReload: true });
    const theirs = all.find(({ id }) => id === opened.id);
    if (theirs) merge(form, opened, theirs);
    else recover(form, opened);
  }

  async function submit(input: WebhookInput, { keepEditing, form }: Submission<WebhookInput>) {
    // Clears the notice of an earlier try, so that one still showing belongs to this save.
    setNotice(undefined);
    try {
      await save(input);
    } catch (failure) {
      const status = failureStatus(failure);
      // Only an edit can collide with somebody else's change. A failed add, or an edit that fails
      // in another way, is thrown on to the dialog.
      if (!base || (status !== 404 && status !== 409)) throw failure;
      claimFailure(failure);
      // `submit` now ends without throwing, so the dialog has to be told that the form isn't done.
      keepEditing();
      // A deleted webhook needs no reload, so the form changes over at once. After a 409 the typed
      // values stay untouched until the user asks for the newer copy.
      if (status === 404) recover(form, base);
      else setNotice({ lines: [t("errors.changed")], canReload: true });
    }
  }

  return (
    <FormDialog
      size="lg"
      title={t(base ? "form.editTitle" : "form.addTitle")}
      submitLabel={t(base ? "form.saveChanges" : "form.add")}
      initialValues={webhook ? inputOf(webhook) : NEW_WEBHOOK}
      // An address may hold a secret.
      draftName={false}
      isSubmitDisabled={isReloading}
      onSubmit={submit}
      onClose={onClose}
    >
      {(form) => (
        <>
          <WebhookFields scope={owner.scope} saved={base} />
          {notice && (
            <div ref={showInView} className="tw:scroll-my-4">
              <Callout role="alert" iconName="warning">
                {notice.lines.map((line) => (
                  <p key={line} className="tw:wrap-anywhere">
                    {line}
                  </p>
                ))}
                {notice.canReload && base && (
                  <Button
                    variant="tertiary"
                    size="xs"
                    fitContent
                    isLoading={isReloading}
                    onClick={() => reload(form, base)}
                  >
                    {t("form.reload")}
                  </Button>
                )}
              </Callout>
            </div>
          )}
        </>
      )}
    </FormDialog>
  );
}

/**
 * Defined outside the component so that it stays the same function between renders: React then
 * calls it when the notice appears, not on each keystroke. It is called with null when the notice
 * goes, and `nearest` doesn't scroll when the notice is already in view.
 */
const showInView = (element: HTMLElement | null) => void element?.scrollIntoView({ block: "nearest" });

/**
 * Works on the values of the form around it. `saved` is undefined when a webhook is added, also
 * after one was found deleted.
 */
function WebhookFields({ scope, saved }: { scope: WebhookScope; saved?: Webhook }) {
  const { t } = useTranslation("webhooks");
  const { values, set } = useForm<WebhookInput>();
  // Resolved against the current address, so the setting may be a path or a whole URL. The copied
  // link is whole either way.
  const docs = new URL(appConfig.WEBHOOK_DOCS, location.href).href;

  /** A saved value that this page doesn't know stays on offer. */
  function optionsOf(group: "notificationTypes" | "formats", keys: Record<string, string>, kept?: string) {
    const known = Object.entries(keys).map(([value, key]) => ({
      value,
      label: t(`${group}.${key}.label`),
      description: t(`${group}.${key}.description`),
    }));
    // `kept` is undefined when there is nothing saved to keep. Otherwise a value missing from
    // `keys` gets an option of its own, without which the radio group could not show it as chosen.
    return kept === undefined || kept in keys ? known : [...known, { value: kept, label: t(`${group}.other`) }];
  }
  // An event offers "orders" alone, next to the type that the webhook was saved with, so that an
  // edit can leave that type as it is.
  const types = optionsOf("notificationTypes", NOTIFICATION_TYPES, saved?.notificationType).filter(
    ({ value }) => scope !== "event" || value === "orders" || value === saved?.notificationType,
  );
  // The saved format belongs to the saved type, so it is kept on offer only while that type is
  // chosen.
  const keptFormat = values.notificationType === saved?.notificationType ? saved.responseFormat : undefined;

  function fitFormatTo(type: string) {
    // A format that the new type has as well stays as the user chose it.
    if (values.responseFormat in formatsOf(type)) return;
    // Going back to the saved type brings its saved format back, even one that this page doesn't
    // know. Any other type starts with the first of its own formats.
    set("responseFormat", type === saved?.notificationType ? saved.responseFormat : Object.keys(formatsOf(type))[0]);
  }

  function checkAddress(url: string) {
    // A partial address passes as long as it is left exactly as saved. Once it is changed, or when
    // a webhook is added, the text has to pass `addressProblem`.
    const problem = saved?.urlIsPartial && url === saved.url ? undefined : addressProblem(url);
    return problem && t(`form.address.errors.${problem}`);
  }

  return (
    <>
      <TextField
        name="url"
        inputMode="url"
        label={t("form.address.label")}
        hint={t(saved?.urlIsPartial ? "form.address.partialHint" : "form.address.hint")}
        placeholder={t("form.address.placeholder")}
        required={t("form.address.errors.required")}
        check={checkAddress}
        isFirst
      />
      <div className="tw:grid tw:items-start tw:gap-6 tw:sm:grid-cols-2">
        <RadioField
          name="notificationType"
          label={t("form.notificationType.label")}
          hint={scope === "event" && t("form.notificationType.eventOnly")}
          options={types}
          onChange={fitFormatTo}
        />
        <div className="tw:flex tw:flex-col tw:gap-2">
          <RadioField
            name="responseFormat"
            label={t("form.format.label")}
            hint={t("form.format.hint")}
            options={optionsOf("formats", formatsOf(values.notificationType), keptFormat)}
          />
          <p className="tw:flex tw:items-center tw:gap-2 tw:text-sm">
            <a className="tw:link" href={docs} target="_blank" rel="noreferrer">
              {t("form.format.docsLink")}
            </a>
            <Clipboard text={docs} iconSize={16} ariaLabel={t("form.format.copyDocsLink")} />
          </p>
        </div>
      </div>
      <ToggleField name="enabled" label={t("form.enabled.label")} hint={t("form.enabled.hint")} />
    </>
  );
}
