import { getIn } from "formik";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { useForm } from "@/kit/form/useForm";
import { isSame } from "./form-values";

/**
 * Puts a text that is written already into the form around the caller. The undo brings back what stood there before;
 * pressed again, what stood there before that, and so on round to the newest.
 */
export function useReadyText<Values extends object>() {
  const { t } = useTranslation();
  const { values, set } = useForm();
  const [earlier, setEarlier] = useState<Partial<Values>[]>([]);
  /** Answers what it replaces. */
  function swap(text: Partial<Values>): Partial<Values> {
    const replaced = Object.entries(text)
      .map(([name, value]) => ({ name, value, before: set(name, value) }))
      .filter(({ value, before }) => !isSame(before, value));
    return Object.fromEntries(replaced.map(({ name, before }) => [name, before])) as Partial<Values>;
  }
  const kept = (replaced: Partial<Values>) => (Object.values(replaced).some(Boolean) ? [replaced] : []);
  /** Each text comes back with all that stood beside it, such as the group that it was for. */
  const completed = (texts: Partial<Values>[], replaced: Partial<Values>) =>
    texts.map((text) => ({ ...replaced, ...text }));

  /** `chosen` is what stood in the field that was changed to bring the text. */
  function put(text: Partial<Values>, chosen?: Partial<Values>): void {
    const replaced = { ...swap(text), ...chosen };
    setEarlier((all) => [...completed(all, replaced), ...kept(replaced)]);
  }
  const last = earlier.findLast((text) =>
    Object.entries(text).some(([name, value]) => !isSame(getIn(values, name), value)),
  );
  function goBack(text: Partial<Values>): void {
    const replaced = swap(text);
    const others = earlier.filter((each) => each !== text);
    setEarlier([...kept(replaced), ...completed(others, replaced)]);
  }
  const undo = last && (
    <Button variant="ghost" size="sm" fitContent onClick={() => goBack(last)}>
      {t("richText.undo")}
    </Button>
  );
  return { put, undo };
}
