/*
 * Records one count of goods that arrived or went back, and guards against counting the same goods
 * twice. Before a first attempt it reads the list afresh, and if others have counted in the
 * meantime it says so and empties the quantity instead of saving. Each attempt carries a request
 * key that survives a failed save, so a retry is recognised as the same count. If the key turns
 * out to be used already, the dialog tells what was recorded and starts over with a new key.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useRef, useState } from "react";
import { failureCode } from "@/kernel/api/failures";
import { newRequestKey } from "@/kernel/api/request-key";
import { lookBefore } from "@/kernel/form/check-unchanged";
import { FormDialog } from "@/kernel/form/FormDialog";
import { claimFailure } from "@/kernel/form/untold-failures";
import { NumberField, TextAreaField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import { useEquipmentLabels } from "@/site/useEquipmentLabels";
import { hireLineRecordQuery, hireListsQuery, type HireLine } from "./hire";
import type { GoodsCountInput } from "./useHireGoodsActions";

export interface GoodsCounting {
  /**
   * arrived and stillOut can be null, which is read as nothing counted so far.
   */
  line: Pick<HireLine, "id" | "name" | "expected" | "arrived" | "stillOut">;
  direction: "arrived" | "returned";
}

interface GoodsCountModalProps {
  eventId: string;
  counting: GoodsCounting;
  onSave: (input: GoodsCountInput) => Promise<unknown>;
  onClose: () => void;
}

/** What is still to be counted; nothing where that is none. */
export function quantityToCount({ line, direction }: GoodsCounting): number | null {
  const { expected, arrived, stillOut } = line;
  // With 10 expected and 4 arrived, 6 are left to count in; for a return it is stillOut, or else
  // all that arrived.
  const left = direction === "arrived" ? expected - (arrived ?? 0) : (stillOut ?? arrived ?? 0);
  // More arrived than expected would give a negative number, so the field then starts empty.
  return left > 0 ? left : null;
}

/**
 * Grows with every count in either direction, so that two readings can be subtracted: when
 * stillOut falls from 5 to 3, this goes from -5 to -3, which is 2 returned.
 */
const countedOf = ({ line, direction }: GoodsCounting): number =>
  direction === "arrived" ? (line.arrived ?? 0) : -(line.stillOut ?? line.arrived ?? 0);

/** Counts goods in, or back out, once: whatever is corrected here after a lost answer, or counted by a colleague. */
export function GoodsCountModal({ eventId, counting, onSave, onClose }: GoodsCountModalProps) {
  const { t } = useEquipmentLabels();
  const client = useQueryClient();
  const { line, direction } = counting;
  // The count the user knows of, kept in a ref because it must change without a render.
  const seen = useRef(countedOf(counting));
  const requestKey = useRef<string>(undefined);
  const [opened] = useState(() => ({ quantity: quantityToCount(counting), damaged: null as number | null, note: "" }));
  const [news, setNews] = useState<string>();

  /** How many were counted, such as by a colleague, since the user last heard of it. */
  async function countedSince(): Promise<number> {
    const reading = client.fetchQuery({ ...hireListsQuery(eventId), staleTime: 0, retry: false });
    const now = (await lookBefore(reading, false))?.lines.find(({ id }) => id === line.id);
    const count = now ? countedOf({ line: now, direction }) - seen.current : 0;
    // Moved on at once, so that the same news does not hold up the next submit.
    seen.current += count;
    return count;
  }

  /** Says what was counted under the dialog's key; the next count is another one. */
  async function tellRecorded(): Promise<void> {
    const query = { ...hireLineRecordQuery(eventId, line.id), staleTime: 0 };
    const { counts } = await client.fetchQuery(query);
    const recorded = counts.find((count) => count.requestKey === requestKey.current);
    setNews(recorded ? t("goods.alreadyCounted", { count: recorded.quantity }) : t("errors.conflict"));
    // Without this the next count would go out under the used key and be refused again.
    requestKey.current = undefined;
    // Run for its effect on seen: the count just reported must not come up again as a colleague's.
    await countedSince();
  }

  return (
    <FormDialog
      size="sm"
      title={t(`goods.countTitle.${direction}`, { name: line.name })}
      submitLabel={t("goods.save")}
      cancelLabel={t("actions.cancel")}
      // Kept for later, it might be counted a second time.
      draftName={false}
      initialValues={opened}
      validate={({ quantity, damaged }) => {
        // Decimals can be typed, so both are rounded down, here and when saving; 2.7 counts as 2,
        // and 0.5 is refused as less than 1.
        const [all, broken] = [Math.floor(quantity ?? 0), Math.floor(damaged ?? 0)];
        return all >= 1 && broken >= 0 && broken <= all ? {} : { quantity: t("errors.codes.invalid_quantity") };
      }}
      onSubmit={async ({ quantity, damaged, note }, { form, keepEditing }) => {
        // While a key is held, an earlier attempt has had no clear answer, and a change in the
        // list may be the user's own count. The retry therefore goes straight to the save with the
        // same key.
        const count = requestKey.current ? 0 : await countedSince();
        if (count > 0) {
          setNews(t("goods.alreadyCounted", { count }));
          keepEditing();
          return form.set("quantity", null);
        }
        requestKey.current ??= newRequestKey();
        try {
          await onSave({
            direction,
            quantity: Math.floor(quantity!),
            damaged: Math.floor(damaged ?? 0),
            note: note.trim() || null,
            requestKey: requestKey.current,
          });
        } catch (failure) {
          // Other failures are passed on with the key still held, ready for a retry.
          if (failureCode(failure) !== "request_key_reused") throw failure;
          claimFailure(failure);
          await tellRecorded();
          keepEditing();
          form.set("quantity", null);
        }
      }}
      onClose={onClose}
    >
      {news && (
        <Callout iconName="warning" role="alert">
          {news}
        </Callout>
      )}
      <NumberField name="quantity" id="goods-quantity" label={t("goods.quantity")} decimals={2} isFirst />
      <NumberField
        name="damaged"
        id="goods-damaged"
        label={t("goods.damagedLabel")}
        hint={t("goods.damagedHint")}
        decimals={2}
      />
      <TextAreaField name="note" id="goods-note" label={t("goods.note")} rows={2} />
    </FormDialog>
  );
}
