/*
 * Draws one item of a pack according to its kind. Files, notes, contracts and riders go into a
 * card, while a day sheet gets a plain section and a request of its own. FileRow and ContractEntry
 * both download through useOpenPackFile, which needs the token and the key of a file.
 * DaySheetBlock first settles on a day, then fetches the sheet for it, and loads the code that
 * draws the sheet only once there is data. The token is handed down to each of them, because every
 * further request goes by the same link.
 */
import { useQuery } from "@tanstack/react-query";
import { Suspense } from "react";
import { dayToOpen } from "@/artists/event-clock";
import { useChosenDay } from "@/artists/useChosenDay";
import { useDocumentPackLabels } from "@/artists/useDocumentPackLabels";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { NamedItem } from "@/kit/layout/NamedItem";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Callout } from "@/kit/status/Callout";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { lazyPart } from "@/kit/lazy-part";
import { packSheetQuery, useOpenPackFile, type PackedContract, type PackFile, type PackItem } from "./pack-link";

// Most of the page's code is for this, and the rest of the pack is read without it.
const DaySheetView = lazyPart(async () => (await import("@/people/DaySheetView")).DaySheetView);

/**
 * Also the props of DaySheetBlock, which takes only the id and the days out of the item.
 */
interface PackSectionProps {
  token: string;
  item: PackItem;
}

/** One part of a pack. */
export function PackSection({ token, item }: PackSectionProps) {
  const { t } = useDocumentPackLabels();
  const { kind, title, file, sheetName } = item;
  // Headings for items without a title of their own. All are worked out at each drawing, whatever
  // the kind, so the file's has to allow for an item that has no file.
  const usualTitles: Record<string, string | undefined> = {
    file: file?.title,
    note: t("page.note"),
    day_sheet: sheetName ? t("page.sheetOf", { name: sheetName }) : t("page.sheet"),
    contract: t("page.contract"),
    rider: t("page.rider"),
  };
  // An empty title counts as none, hence || and not ??. A day sheet with title "" and sheetName
  // "Crew" is headed by the "page.sheetOf" words with "Crew" in them; with both empty it gets
  // those of "page.sheet".
  const name = title || usualTitles[kind];
  // Its cards need all of a phone's width.
  if (kind === "day_sheet")
    return (
      <section className="tw:flex tw:flex-col tw:gap-4">
        <SectionHeader title={name} />
        <DaySheetBlock token={token} item={item} />
      </section>
    );
  // A file's row shows its title only if the item has one of its own. Otherwise the card is
  // already headed by the file's title, and the row would say it twice. A rider can hold several
  // files under one heading, so there each row shows its title. Contracts and riders can be empty
  // lists, and then a sentence stands in for the rows.
  return (
    <Card title={name} contentClassName="tw:flex tw:flex-col tw:gap-4">
      {kind === "file" && file && <FileRow token={token} file={file} showsTitle={!!title} />}
      {kind === "note" && <p className="tw:whitespace-pre-line tw:wrap-anywhere">{item.body}</p>}
      {kind === "contract" &&
        item.contracts.map((contract) => (
          <ContractEntry key={contract.title + contract.sentAt} token={token} contract={contract} />
        ))}
      {kind === "contract" && !item.contracts.length && <p className="tw:text-ink-soft">{t("page.noContract")}</p>}
      {kind === "rider" && item.files.map((each) => <FileRow key={each.key} token={token} file={each} showsTitle />)}
      {kind === "rider" && !item.files.length && <p className="tw:text-ink-soft">{t("page.noRider")}</p>}
    </Card>
  );
}

/**
 * The small line leaves out what is known already. With title and filename both "plan.pdf" and the
 * title shown, only the size is left; with the title hidden, the filename is there too. A size of
 * 0 is left out as well, and filter(Boolean) keeps the dot from standing beside a gap.
 */
function FileRow({ token, file, showsTitle }: { token: string; file: PackFile; showsTitle: boolean }) {
  const { t } = useDocumentPackLabels();
  const format = useFormat();
  // Called in each row, not once for the pack, so that the loading state belongs to the button
  // that was pressed.
  const open = useOpenPackFile(token, t("page.openFailed"));
  const { title, filename, sizeBytes } = file;
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-3">
      <div className="tw:min-w-40 tw:flex-1 tw:wrap-anywhere">
        {showsTitle && <p className="tw:font-medium">{title}</p>}
        <p className="tw:text-sm tw:text-ink-soft">
          {[filename !== title || !showsTitle ? filename : "", sizeBytes > 0 && format.bytes(sizeBytes)]
            .filter(Boolean)
            .join(" · ")}
        </p>
      </div>
      <Button
        size="lg"
        variant="tertiary"
        startIcon={<Icon name="download" size={14} />}
        aria-label={t("page.openFile", { name: title || filename })}
        isLoading={open.isPending}
        onClick={() => open.start(file)}
      >
        {t("page.open")}
      </Button>
    </div>
  );
}

/**
 * The help text is looked up by status, and i18next takes the first key of the list that it has
 * words for. A status without a text of its own thus gets the "other" one. The signed copy comes
 * as a bare key without a filename, so the download is named after the contract's title, with
 * ".html" at its end.
 */
function ContractEntry({ token, contract }: { token: string; contract: PackedContract }) {
  const { t } = useDocumentPackLabels();
  const open = useOpenPackFile(token, t("page.openFailed"));
  const { title, status, signedCopy } = contract;
  return (
    <NamedItem
      as="article"
      aria-label={title}
      className="tw:flex tw:flex-col tw:items-start tw:gap-2 tw:rounded-control tw:border tw:border-line tw:p-4"
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <h3 className="tw:font-medium tw:wrap-anywhere">{title}</h3>
        <StatusBadge
          size="small"
          status={status}
          texts="eventDocumentPacks:page.contractStatus"
          exceptions={{ sent: "pending", counterparty_signed: "success" }}
        />
      </div>
      <p className="tw:text-ink-soft">{t([`page.contractHelp.${status}`, "page.contractHelp.other"])}</p>
      {signedCopy && (
        <Button
          variant="tertiary"
          startIcon={<Icon name="download" size={14} />}
          isLoading={open.isPending}
          onClick={() => open.start({ key: signedCopy, filename: `${title}.html` })}
        >
          {t("page.signedCopy")}
        </Button>
      )}
    </NamedItem>
  );
}

function DaySheetBlock({ token, item: { id, days } }: PackSectionProps) {
  const { t, dayLabel } = useDocumentPackLabels();
  const [chosen = "", setChosen] = useChosenDay();
  // The chosen day counts only if this sheet has it. With days A and B, a choice of B opens B,
  // while a choice of C, or none, leaves it to dayToOpen.
  const day = days.includes(chosen) ? chosen : dayToOpen(days);
  // Hooks have to run in the same order at each drawing, so the query stands before the return for
  // a missing day. Being disabled then, it never asks for the empty day that fills its key.
  const sheet = useQuery({ ...packSheetQuery(token, id, day ?? ""), enabled: !!day });
  // Must come before the loading bar below: a disabled query without data stays pending, and the
  // bar would never go away.
  if (!day) return <p className="tw:text-ink-soft">{t("page.noSheet")}</p>;
  // The failure notice shows only where there is no sheet at all. If a later fetch fails, the
  // sheet that was read before stays in view without it.
  return (
    <>
      {days.length > 1 && (
        <SegmentedSwitch
          wrap
          ariaLabel={t("page.whichDay")}
          value={day}
          onChange={setChosen}
          options={days.map((value) => ({ value, label: dayLabel(value) }))}
        />
      )}
      {sheet.isPending && <LoadingBar title={t("page.sheetLoading")} />}
      {sheet.data && (
        <Suspense fallback={<LoadingBar title={t("page.sheetLoading")} />}>
          <DaySheetView sheet={sheet.data} />
        </Suspense>
      )}
      {sheet.isError && !sheet.data && (
        <Callout role="status" iconName="warning">
          <p>{t("page.sheetFailed")}</p>
          <Button size="sm" variant="tertiary" isLoading={sheet.isFetching} onClick={() => void sheet.refetch()}>
            {t("actions.retry")}
          </Button>
        </Callout>
      )}
    </>
  );
}
