/*
 * Shows how the site map measures up against what an event of a given size needs, and offers to
 * draw what is short. The number of people submitted in the form becomes a parameter of the check,
 * whose answer fills the list. The figures come from the server; the code here just words them and
 * counts the gaps. Choosing to place something passes its key to the parent through `onPlace`.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { flag, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { NumberField } from "@/kit/form/fields";
import { LoadState } from "@/kit/status/LoadState";
import { siteMapPaths } from "../site-map";

/**
 * `status` is read as plain text, so an unknown word doesn't fail the read. The panel treats
 * whatever isn't "ok" as a gap.
 */
const Essential = record({
  key: text,
  /** "ok", "short" or "missing". */
  status: text,
  /** On the map. */
  have: number,
  needed: number,
});
type Essential = Infer<typeof Essential>;

/**
 * The circumstances that the check was based on. `attendance` is null when no number is known, and
 * the panel then asks for one.
 */
const Context = record({ outdoor: flag, camping: flag, attendance: optional(number) });

const MapCheck = record({ essentials: list(Essential), context: Context });

/** What Orin says of one thing that every event needs. */
function useEssentialsLabel() {
  const { t } = useTranslation("eventSiteMap", { keyPrefix: "essentials" });
  return (
    { key, status, have, needed }: Essential,
    { outdoor, camping, attendance }: Infer<typeof Context>,
  ): string => {
    // What is fulfilled is worded by the number on the map, whatever the key. The gap texts below
    // count by what is needed instead.
    if (status === "ok") return t(`ok.${key}`, { count: have });
    // Toilets are the one essential whose gap is explained by a ratio, so the others leave here.
    if (key !== "toilets") return t(`gap.${key}`, { count: needed, have });
    // An outdoor event with camping and 600 people gets the text with a ratio of 75, and one
    // without camping 100. The ratio is just shown: `needed` isn't worked out from it here.
    // Indoors, or without a known attendance, the text names no numbers.
    return outdoor && attendance !== null
      ? t("gap.toilets", { ratio: camping ? 75 : 100, needed, have })
      : t("gap.toiletsShow");
  };
}

interface EssentialsPanelProps {
  eventId: string;
  canEdit: boolean;
  /** Takes up the drawing of what is missing. */
  onPlace: (essential: string) => void;
  onClose: () => void;
}

/** Whether the map has what every event needs, at this many people. */
export function EssentialsPanel({ eventId, canEdit, onPlace, onClose }: EssentialsPanelProps) {
  const { t } = useTranslation("eventSiteMap", { keyPrefix: "essentials" });
  const format = useFormat();
  const labelOf = useEssentialsLabel();
  // The number last submitted, not the one being typed, so the check doesn't run at every
  // keystroke. Null means that none was given.
  const [attendance, setAttendance] = useState<number | null>(null);
  const [path] = siteMapPaths(eventId);
  const params = { attendance: attendance ?? undefined };
  // The earlier answer stays on screen while the check for another number loads. Without it the
  // list would give way to the loading state at each change.
  const check = useQuery({
    ...recordQuery({ path: `${path}/check`, params, of: MapCheck }),
    placeholderData: keepPreviousData,
  });

  return (
    <Drawer open title={t("title")} onClose={onClose}>
      <div className="tw:flex tw:flex-col tw:gap-4">
        <Form
          initialValues={{ attendance }}
          draftName={false}
          onSubmit={async (values) => {
            // A changed number reaches the query through `params` and loads by itself.
            setAttendance(values.attendance);
            // The same number changes nothing in the query, so it has to be fetched by hand.
            // `attendance` is still the value from before the line above: going from 500 to 800
            // skips this, while 500 again runs it.
            if (values.attendance === attendance) await check.refetch();
          }}
        >
          <NumberField name="attendance" label={t("attendance")} hint={t("attendanceHint")} min={1} />
          <SubmitButton variant="tertiary" isLoading={check.isFetching}>
            {t("checkAgain")}
          </SubmitButton>
        </Form>
        <LoadState of={check} failedTitle={t("failed")}>
          {({ essentials, context }) => {
            // "short" and "missing" both count, and 0 leads to the text that all is well.
            const gaps = essentials.filter(({ status }) => status !== "ok").length;
            return (
              <>
                <output className="tw:font-medium">{gaps ? t("gapCount", { count: gaps }) : t("allGood")}</output>
                <p className="tw:text-ink-soft">
                  {context.attendance
                    ? t("basedOn", { people: format.number(context.attendance) })
                    : t("askAttendance")}
                </p>
                <ul className="tw:divide-y tw:divide-line">
                  {essentials.map((essential) => (
                    <li key={essential.key} className="tw:flex tw:flex-col tw:items-start tw:gap-2 tw:py-3">
                      <p className="tw:flex tw:items-center tw:gap-2 tw:font-medium">
                        {t(`names.${essential.key}`)}
                        <StatusBadge size="small" status={essential.status} text={t(`status.${essential.status}`)} />
                      </p>
                      <p>{labelOf(essential, context)}</p>
                      {canEdit && essential.status !== "ok" && (
                        <Button size="sm" variant="tertiary" onClick={() => onPlace(essential.key)}>
                          {t("placeIt")}
                        </Button>
                      )}
                    </li>
                  ))}
                </ul>
                <p className="tw:text-sm tw:text-ink-soft">{t("disclaimer")}</p>
              </>
            );
          }}
        </LoadState>
      </div>
    </Drawer>
  );
}
