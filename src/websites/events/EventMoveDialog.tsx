/*
 * Asks for a new position as text and hands it on as a number counted from 1. `EventMoveDialog`
 * decides whether the form can be submitted, while `PositionField` reads the same form value to
 * show a refusal. Both go through `readPosition`, so a text that the field refuses can't be
 * submitted either.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Field } from "@/kit/form/Field";
import { useFirstFocus } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Input } from "@/kit/inputs/Input";

interface EventMoveDialogProps {
  name: string;
  /** From 1, like the position that `onMove` is given. */
  position: number;
  onClose: () => void;
  onMove: (position: number) => unknown;
}

/**
 * Accepts 1 to 999999, with leading zeros and outer spaces allowed: " 007 " gives 7, while "0",
 * "-1", "2.5" and "1000000" give `undefined`. The result is never 0, so it can be tested for
 * truth.
 */
const readPosition = (typed: string) => (/^\s*0*[1-9]\d{0,5}\s*$/.test(typed) ? Number(typed) : undefined);

/** Moves an event further than one would drag it. */
export function EventMoveDialog({ name, position, onClose, onMove }: EventMoveDialogProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "events.moveDialog" });
  // Unreadable text falls back to the current position and so counts as no move. From position 3,
  // "3" and "abc" are no moves, but "5" is one.
  const isMove = (typed: string) => (readPosition(typed) ?? position) !== position;
  return (
    <FormDialog
      title={t("title", { name })}
      submitLabel={t("confirm")}
      size="sm"
      draftName={false}
      initialValues={{ position: String(position) }}
      now={false}
      isSubmitDisabled={(values) => !isMove(values.position)}
      onSubmit={({ position: typed }) => (isMove(typed) ? onMove(readPosition(typed)!) : undefined)}
      onClose={onClose}
    >
      <PositionField />
    </FormDialog>
  );
}

function PositionField() {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "events.moveDialog" });
  const { position } = useForm<{ position: string }>().values;
  const element = useFirstFocus<HTMLInputElement>(true);
  // An empty field shows no error, although it can't be submitted.
  const isWrong = !!position.trim() && !readPosition(position);
  return (
    <Field<string> name="position" label={t("position")} hint={t("hint")} refusal={isWrong ? t("invalid") : undefined}>
      {({ id, set }) => (
        <Input
          ref={element}
          id={id}
          name="position"
          inputMode="numeric"
          autoComplete="off"
          value={position}
          onChange={({ target }) => set(target.value)}
        />
      )}
    </Field>
  );
}
