import { createContext, use, useEffect, useRef, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { SubmitButton } from "@/kernel/form/Form";
import { Button } from "@/kit/actions/Button";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";

interface Editing {
  /** The title of the section whose form is open. */
  section: string | undefined;
  edit: (section: string | undefined) => void;
}

const EditingContext = createContext<Editing>({ section: undefined, edit: () => {} });

/** Holds a card's sections. One is edited at a time, so that closing the card asks about all that was typed. */
export function CardSections({ children }: { children: ReactNode }) {
  const [section, edit] = useState<string>();
  return (
    <EditingContext value={{ section, edit }}>
      <div className="tw:flex tw:flex-col tw:gap-4">{children}</div>
    </EditingContext>
  );
}

interface Props {
  title: string;
  /** Left out for those who may only look. */
  editLabel?: string | false;
  anchor?: string;
  editor: (close: () => void) => ReactNode;
  children: ReactNode;
}

/** A part of a card's detail that turns into its own form. */
export function CardSection({ title, editLabel, anchor, editor, children }: Props) {
  const { section, edit } = use(EditingContext);
  const isEditing = section === title && !!editLabel;
  const box = useRef<HTMLDivElement>(null);
  const wasEditing = useRef(isEditing);
  useEffect(() => {
    if (wasEditing.current === isEditing) return;
    wasEditing.current = isEditing;
    // What was pressed is gone, and would leave the keyboard nowhere.
    box.current?.querySelector<HTMLElement>(isEditing ? "form :is(input, [role=combobox])" : "button")?.focus();
  }, [isEditing]);
  const editButton = editLabel && !isEditing && (
    <Button variant="tertiary" size="xs" disabled={!!section} onClick={() => edit(title)}>
      {editLabel}
    </Button>
  );
  return (
    <div ref={box}>
      <Card title={title} rightAction={editButton} data-walkthrough={anchor}>
        {isEditing ? editor(() => edit(undefined)) : children}
      </Card>
    </div>
  );
}

interface EditorButtonsProps {
  saveLabel: string;
  /** While one of `children` changes the card. */
  isBusy?: boolean;
  onCancel: () => void;
  children?: ReactNode;
}

export function EditorButtons({ saveLabel, isBusy, onCancel, children }: EditorButtonsProps) {
  const { t } = useTranslation(["vaultCards", "common"]);
  const { isDirty, isSubmitting } = useForm();
  const isSending = isSubmitting || isBusy;
  return (
    <div className="tw:flex tw:flex-wrap tw:justify-end tw:gap-2">
      {children}
      <Button variant="tertiary" disabled={isSending} onClick={onCancel}>
        {t("common.cancel")}
      </Button>
      <SubmitButton>{saveLabel}</SubmitButton>
      <RouteLeavingGuard
        recordParams={["card"]}
        header={isSending ? t("common:stillSendingTitle") : undefined}
        content={isSending ? t("common:stillSendingMessage") : undefined}
        routerWillLeave={() => !isDirty && !isSending}
      />
    </div>
  );
}
