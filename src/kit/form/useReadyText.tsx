import { getIn } from "formik";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { useForm } from "./useForm";

/**
 * Puts a text that is written already into the form around the caller. The undo brings back what stood there before;
 * pressed again, what stood there before that, and so on round to the newest.
 */
export function useReadyText<Values extends object>() {
  const { t } = useTranslation();
  const { values, set } = useForm();
  const [earlier, setEarlier] = useState<Partial<Values>[]>([]);
  function swap(text: Partial<Values>): Partial<Values>[] {
    const replaced = Object.entries(text)
      .map(([name, value]) => ({ name, value, before: set(name, value) }))
      .filter(({ value, before }) => before !== value);
    if (!replaced.some(({ before }) => before)) return [];
    return [Object.fromEntries(replaced.map(({ name, before }) => [name, before])) as Partial<Values>];
  }
  function put(text: Partial<Values>): void {
    const before = swap(text);
    setEarlier((all) => [...all, ...before]);
  }
  const last = earlier.findLast((text) => Object.entries(text).some(([name, value]) => getIn(values, name) !== value));
  const undo = last && (
    <Button
      variant="ghost"
      size="sm"
      fitContent
      onClick={() => setEarlier([...swap(last), ...earlier.filter((text) => text !== last)])}
    >
      {t("richText.undo")}
    </Button>
  );
  return { put, undo };
}
