import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { SubmitButton } from "@/kernel/form/Form";
import { Button } from "@/kit/actions/Button";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";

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
  const [isEditing, setEditing] = useState(false);
  const edit = editLabel && !isEditing && (
    <Button variant="tertiary" size="xs" onClick={() => setEditing(true)}>
      {editLabel}
    </Button>
  );
  return (
    <Card title={title} rightAction={edit} data-walkthrough={anchor}>
      {isEditing && editLabel ? editor(() => setEditing(false)) : children}
    </Card>
  );
}

export function EditorButtons({
  saveLabel,
  onCancel,
  children,
}: {
  saveLabel: string;
  onCancel: () => void;
  children?: ReactNode;
}) {
  const { t } = useTranslation("vaultCards");
  return (
    <div className="tw:flex tw:flex-wrap tw:justify-end tw:gap-2">
      {children}
      <Button variant="tertiary" disabled={useForm().isSubmitting} onClick={onCancel}>
        {t("common.cancel")}
      </Button>
      <SubmitButton>{saveLabel}</SubmitButton>
    </div>
  );
}
