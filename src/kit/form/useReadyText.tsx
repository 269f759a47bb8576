import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { useForm } from "./useForm";

/** Puts a text that is written already into the form around the caller, and offers to bring back what it has replaced. */
export function useReadyText<Values extends object>() {
  const { t } = useTranslation();
  const { patch } = useForm<Values>();
  const [replaced, setReplaced] = useState<Partial<Values>>();
  function put(text: Partial<Values>): void {
    const before = patch(text);
    setReplaced(Object.values(before).some(Boolean) ? before : undefined);
  }
  const undo = replaced && (
    <Button variant="ghost" size="sm" onClick={() => put(replaced)}>
      {t("richText.undo")}
    </Button>
  );
  return { put, undo };
}
