/*
 * Edits the HTML body of an email in one of two ways, chosen on each render from the form's
 * current value. A fragment goes to the rich text editor. A whole document is shown in a frame
 * instead, beside a button that, once confirmed, writes back just the content of its body. That
 * write changes the form value, so the next render arrives at the editor without any mode being
 * stored.
 */
import type { ComponentProps } from "react";
import { useTranslation } from "react-i18next";
import { RichTextField } from "@/kernel/form/upload-fields";
import { uploadEmailImage } from "@/kernel/uploads/editor-media";
import { Button } from "@/kit/actions/Button";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Field } from "@/kit/form/Field";
import { useForm } from "@/kit/form/useForm";
import { isWholeEmail } from "../design-document";
import { EmailFrame } from "./EmailFrame";

/**
 * Taking the body's inner HTML drops the head, where the parser puts a style that precedes the
 * content. Styles and scripts inside the body have to be removed one by one.
 * `<html><style>p{color:red}</style><p>Hi</p></html>` comes out as `<p>Hi</p>`.
 */
function withoutPage(html: string): string {
  const { body } = new DOMParser().parseFromString(html, "text/html");
  for (const element of body.querySelectorAll("style, script")) element.remove();
  return body.innerHTML;
}

/** What an email says. An uploaded design stays whole: the editor would drop its layout at the first key. */
export function EmailBodyField(props: ComponentProps<typeof RichTextField>) {
  const { t } = useTranslation("marketing", { keyPrefix: "emailTemplates" });
  const { values, set } = useForm<Record<string, string>>();
  const { confirm, dialog } = useConfirm();
  const { name, label } = props;
  const html = values[name] ?? "";
  // This return has to stay below the hooks: the value can change from document to fragment while
  // mounted, and React needs the same hooks on each render.
  if (!isWholeEmail(html)) return <RichTextField disableEmbeds uploadImage={uploadEmailImage} {...props} />;

  async function editText() {
    const question = { title: t("editTextTitle"), message: t("editTextMessage"), confirmLabel: t("editText") };
    if (await confirm(question)) set(name, withoutPage(html));
  }
  return (
    <Field<string> name={name} label={label} id={props.id} hint={t("designKept")}>
      {({ id }) => (
        <div id={id} className="tw:flex tw:flex-col tw:gap-2">
          <EmailFrame html={html} height={320} />
          <Button variant="tertiary" size="sm" fitContent onClick={editText}>
            {t("editText")}
          </Button>
          {dialog}
        </div>
      )}
    </Field>
  );
}
