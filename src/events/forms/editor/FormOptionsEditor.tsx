/*
 * Draws a choice question's answers as rows of a name input and a remove button, with a button
 * below that appends another. Nothing is kept here: an edit builds a new array from `options` and
 * hands it to `onChange`, and the rows change once the parent passes that array back. The last
 * remaining option can't be removed.
 */
import { flushSync } from "react-dom";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Input } from "@/kit/inputs/Input";
import { withNewOption, withRenamedOption, type FormOption } from "../questions";

interface FormOptionsEditorProps {
  idPrefix: string;
  options: FormOption[];
  onChange: (options: FormOption[]) => void;
}

export function FormOptionsEditor({ idPrefix, options, onChange }: FormOptionsEditorProps) {
  const { t } = useTranslation("eventForms", { keyPrefix: "question" });
  return (
    <fieldset className="tw:flex tw:min-w-0 tw:flex-col tw:gap-2">
      <legend className="tw:mb-1.5 tw:text-sm tw:font-medium">{t("options")}</legend>
      {options.map((option, index) => (
        <div key={index} className="tw:grid tw:grid-cols-[minmax(0,1fr)_auto] tw:gap-2">
          <Input
            id={`${idPrefix}-${index}`}
            aria-label={t("optionLabel", { number: index + 1 })}
            placeholder={t("optionPlaceholder", { number: index + 1 })}
            value={option.name}
            onChange={({ target }) => onChange(withRenamedOption(options, index, target.value))}
          />
          <Button
            variant="transparent"
            size="icon"
            aria-label={t("removeOption", { number: index + 1 })}
            disabled={options.length <= 1}
            startIcon={<Icon name="trash" />}
            onClick={() => onChange(options.toSpliced(index, 1))}
          />
        </div>
      ))}
      <Button
        variant="tertiary"
        fitContent
        startIcon={<Icon name="plus" />}
        onClick={({ currentTarget: button }) => {
          // React has to draw the new row before the next line looks for it. Without the flush,
          // the focus would land in the row that was last before the click.
          flushSync(() => onChange(withNewOption(options)));
          // The rows stand directly before this button in the fieldset, so its previous sibling is
          // now the added one.
          button.previousElementSibling?.querySelector("input")?.focus();
        }}
      >
        {t("addOption")}
      </Button>
    </fieldset>
  );
}
