/*
 * Renders a form section in one of three states: the message after sending, a working form, or a
 * still picture of it when the page is being edited or has no links. Form and picture both draw
 * the questions from questionsOf, in the same order and with the same labels. The working form is
 * posted by the browser itself, with each question's key as the name of its field.
 */
import type { FormQuestion } from "../form-questions";
import { questionsOf } from "../form-questions";
import { read, SectionHead, type SectionProps } from "../section";
import type { SitePageViewProps } from "../view";

/** A field that people leave empty and machines fill in. */
export const TRAP_FIELD = "website_address";

/**
 * Built-in questions are named in the page's language; the others keep the label stored with them.
 */
const labelOf = ({ builtIn, label }: FormQuestion, { t }: SitePageViewProps) =>
  builtIn ? t(`canvas.form.${builtIn}`) : label;

/** The form as a still picture, in which nothing takes the focus. */
function FormBlockPreview(of: SectionProps) {
  const { block, view } = of;
  return (
    <div className="ksw-form">
      {questionsOf(block.blockType, block.content).map((question) => {
        const label = `${labelOf(question, view)}${question.required ? " *" : ""}`;
        return question.type === "checkbox" ? (
          <p key={question.key} className="ksw-check">
            <span className="ksw-box" /> {label}
          </p>
        ) : (
          <div key={question.key}>
            <span>{label}</span>
            <span className={`ksw-input ${question.type === "textarea" ? "ksw-tall" : ""}`}>
              {question.placeholder}
              {question.type === "select" && <span>▾</span>}
            </span>
          </div>
        );
      })}
    </div>
  );
}

function Question({ question, view }: { question: FormQuestion; view: SitePageViewProps }) {
  const { key, type, required, placeholder, choices } = question;
  const label = `${labelOf(question, view)}${required ? " *" : ""}`;
  // An empty placeholder becomes undefined, so that the attribute is left out.
  const shared = { name: key, required, placeholder: placeholder || undefined, className: "ksw-input" };
  // A box that isn't ticked sends nothing at all, so its key is then missing from the posted form.
  if (type === "checkbox")
    return (
      <label className="ksw-check">
        <input type="checkbox" name={key} required={required} value="✓" /> {label}
      </label>
    );
  // The first option of a select has an empty value, so a required question can't be sent with it.
  // The other options have no value of their own and send their text.
  return (
    <label>
      <span>{label}</span>
      {type === "textarea" ? (
        <textarea {...shared} rows={5} />
      ) : type === "select" ? (
        <select name={key} required={required} className="ksw-input">
          <option value="">{placeholder}</option>
          {choices.map((choice) => (
            <option key={choice}>{choice}</option>
          ))}
        </select>
      ) : (
        <input {...shared} type={type} min={type === "number" ? 0 : undefined} />
      )}
    </label>
  );
}

export function FormSection(of: SectionProps) {
  const { block, view } = of;
  const submit = read(of, "submitLabel") || view.t("sections.send");
  // Compared with this block's id, so on a page with several forms only the one that was sent
  // gives way to its message.
  const isSent = view.links?.query.sent === block.id;
  return (
    <div className="ksw-narrow">
      <SectionHead of={of} />
      {isSent ? (
        <output className="ksw-panel">{read(of, "success_message") || view.t("sections.sent")}</output>
      ) : view.links && !view.editing ? (
        <form method="post" action={view.links.toForm(block)} className="ksw-form">
          {questionsOf(block.blockType, block.content).map((question) => (
            <Question key={question.key} question={question} view={view} />
          ))}
          <input name={TRAP_FIELD} tabIndex={-1} autoComplete="off" aria-hidden className="ksw-trap" />
          <button className="ksw-button">{submit}</button>
        </form>
      ) : (
        <>
          <FormBlockPreview {...of} />
          <span className="ksw-button">{submit}</span>
        </>
      )}
    </div>
  );
}
