/*
 * Holds the two forms for handing over passes: one for a single pass, taken by its holder or
 * somebody else, and one for several passes that one person collects. Neither sends anything
 * itself. Each trims what was typed and gives it to its `onSubmit`, whose caller does the
 * hand-over.
 */
import { useTranslation } from "react-i18next";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { Field } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { selectOnEnter } from "@/kit/inputs/select-on-enter";
import type { DeskPassCard } from "../transport/desk-transport";
import { itemsToCheck } from "./verdict";

/**
 * The optional parts are left out altogether when they don't apply, so a missing `collector` means
 * that the holder takes the pass.
 */
export interface HandOverInput {
  card: DeskPassCard;
  /** Somebody else than the holder. */
  collector?: string;
  /** Why it is handed over although something is missing. */
  reason?: string;
}

type Collector = "holder" | "someone_else";

/** Who takes the pass and, where something asks for a look first, why they may. */
export function HandOverForm({ card, onSubmit }: { card: DeskPassCard; onSubmit: (input: HandOverInput) => unknown }) {
  const { t } = useTranslation("eventDesk", { keyPrefix: "handOver" });
  // Decides both whether the reason is asked for and whether it is sent, so the two can't drift
  // apart.
  const needsReason = itemsToCheck(card).length > 0;
  // Spreading false adds no key. With "holder" chosen, a name typed earlier under "someone_else"
  // stays in the form's values but isn't passed on: the result is `{ card }`, plus the reason if
  // one is needed.
  return (
    <Form
      aria-label={t("confirm")}
      draftName={false}
      initialValues={{ who: "holder" as Collector, collector: "", reason: "" }}
      onSubmit={({ who, collector, reason }) =>
        onSubmit({
          card,
          ...(who === "someone_else" && { collector: collector.trim() }),
          ...(needsReason && { reason: reason.trim() }),
        })
      }
    >
      {({ values }) => (
        <>
          <Field<Collector> name="who" label={t("who")}>
            {({ value, set }) => (
              <SegmentedSwitch
                ariaLabel={t("who")}
                isFullWidth
                stackOnSmallScreens
                value={value}
                onChange={set}
                options={[
                  { value: "holder", label: t("holder") },
                  { value: "someone_else", label: t("someoneElse") },
                ]}
              />
            )}
          </Field>
          {values.who === "someone_else" && (
            <TextField
              name="collector"
              label={t("collectorName")}
              required
              maxLength={120}
              isFirst
              onKeyDown={selectOnEnter}
            />
          )}
          {needsReason && (
            <TextField name="reason" label={t("reason")} required maxLength={500} onKeyDown={selectOnEnter} />
          )}
          <SubmitButton size="lg" fitContent={false} fullWidth data-main-action>
            {t("confirm")}
          </SubmitButton>
        </>
      )}
    </Form>
  );
}

/**
 * A collector is required here, unlike for a single pass, where the holder may come in person.
 */
export interface GroupHandOverInput {
  passIds: string[];
  collector: string;
}

/**
 * The ids are taken as they are, without a look at blockers or groups. The caller must leave out
 * passes that can't go, as the lookup list does with `canGoWithGroup`.
 */
interface GroupHandOverFormProps {
  passIds: string[];
  onSubmit: (input: GroupHandOverInput) => Promise<unknown>;
}

/** Who takes several passes of one group. */
export function GroupHandOverForm({ passIds, onSubmit }: GroupHandOverFormProps) {
  const { t } = useTranslation("eventDesk", { keyPrefix: "group" });
  // The button's text counts the ids, so it follows the ticks in the list while the form is open.
  return (
    <Form
      aria-label={t("title")}
      initialValues={{ collector: "" }}
      draftName={false}
      onSubmit={({ collector }) => onSubmit({ passIds, collector: collector.trim() })}
    >
      <h2 className="tw:font-semibold">{t("title")}</h2>
      <TextField name="collector" label={t("collectorName")} required maxLength={120} onKeyDown={selectOnEnter} />
      <SubmitButton>{t("confirm", { count: passIds.length })}</SubmitButton>
    </Form>
  );
}
