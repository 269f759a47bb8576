/*
 * Shows sent e-mails or text messages in a searchable table, with one dialog for a message's
 * content and another for its recipients. SentEmailsTable and SentSmsTable only supply what
 * differs: the texts, the first column, the way dates are written and the recipient columns.
 * SentMessagesTable does the rest and holds the state of both dialogs. Recipients stay unparsed
 * until their dialog is opened, since one mail-out can have thousands.
 */
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { compareNames } from "@/kit/values/compare-names";
import { recipientsOf, senderNameOf, type Mailout, type MailoutRecipient } from "./mailout";
import { MailoutContent } from "./MailoutContent";

interface SentMessagesProps {
  mailouts: Mailout[];
  label: string;
}

/**
 * Returns copies, so the given definitions stay unchanged. The comma after Row keeps the type
 * parameter from being read as a JSX tag.
 */
const sortable = <Row,>(columns: DataTableColumn<Row>[]) => columns.map((column) => ({ ...column, sortable: true }));

export function SentEmailsTable(props: SentMessagesProps) {
  const { t } = useTranslation("marketing");
  const format = useFormat();
  // E-mail dates are written with UTC as the time zone, both for sending and for opening; text
  // messages use the formatter without that option.
  const inUtc = (date: string) => format.moment(date, { timeZone: "UTC" });
  // Needs both the flag and a time: a recipient with only one of them gets an empty cell. The same
  // function serves the cell and the copied value, so the two agree.
  const openedAt = ({ read, readAt }: MailoutRecipient) => (read && readAt ? inUtc(readAt) : "");
  return (
    <SentMessagesTable
      {...props}
      texts={{
        sentBy: t("sentEmails.sentBy"),
        count: t("sentEmails.numberOfRecipients"),
        date: t("sentEmails.dateTime"),
        showContent: t("sentEmails.showContent"),
        showRecipients: t("sentEmails.showRecipients"),
      }}
      firstColumn={{ key: "subject", title: t("sentEmails.subject") }}
      writeDate={inUtc}
      recipientColumns={[
        { key: "billingFirstName", title: t("sentEmails.firstName") },
        { key: "billingLastName", title: t("sentEmails.lastName") },
        { key: "email", title: t("common:email"), width: "minmax(200px, 2fr)", isMobileSummary: true },
        {
          key: "readAt",
          title: t("sentEmails.openedAt"),
          width: "170px",
          render: openedAt,
          copyValueNormalizer: openedAt,
        },
      ]}
    />
  );
}

/**
 * Gives both dialogs a fixed title, where e-mails fall back to the subject of the mail-out.
 */
export function SentSmsTable(props: SentMessagesProps) {
  const { t } = useTranslation("events", { keyPrefix: "sms" });
  return (
    <SentMessagesTable
      {...props}
      texts={{
        sentBy: t("sentBy"),
        count: t("noOfRecipients"),
        date: t("dateAndTime"),
        showContent: t("showContent"),
        showRecipients: t("showRecipients"),
        contentTitle: t("contentOfSentSms"),
        recipientsTitle: t("recipientsOfSentSms"),
      }}
      firstColumn={{
        key: "content",
        title: t("message"),
        // Cut to two lines to keep rows low; a click on the row opens the whole text.
        render: ({ content }) => <span className="tw:line-clamp-2 tw:wrap-anywhere">{content}</span>,
      }}
      writeDate={useFormat().moment}
      recipientColumns={[
        { key: "billingFirstName", title: t("firstName") },
        { key: "billingLastName", title: t("lastName") },
        { key: "email", title: t("email"), width: "minmax(200px, 2fr)" },
        { key: "phone", title: t("phone"), width: "150px", isMobileSummary: true },
      ]}
    />
  );
}

interface SentMessagesTableProps extends SentMessagesProps {
  /**
   * The first five are needed by each table. The two titles may be left out, and then the
   * mail-out's subject heads the dialog.
   */
  texts: Record<"sentBy" | "count" | "date" | "showContent" | "showRecipients", string> &
    Partial<Record<"contentTitle" | "recipientsTitle", string>>;
  /**
   * Its width and text colour are set by the shared table, which overrides any given here.
   */
  firstColumn: DataTableColumn<Mailout>;
  /**
   * Used for the cell and for the copied value alike, so a copied table reads as it looks.
   */
  writeDate: (date: string) => string;
  recipientColumns: DataTableColumn<MailoutRecipient>[];
}

function SentMessagesTable({
  mailouts,
  label,
  texts,
  firstColumn,
  writeDate,
  recipientColumns,
}: SentMessagesTableProps) {
  const format = useFormat();
  // The message whose content is open, set by a click on its row or from the menu.
  const [read, setRead] = useState<Mailout>();
  // The message whose recipients are open, kept apart from the one being read.
  const [listed, setListed] = useState<Mailout>();
  // Parsing runs again only when another mail-out is listed, not on each render; while none is
  // listed the result is an empty list.
  const recipients = useMemo(() => (listed ? recipientsOf(listed) : []), [listed]);
  const columns = sortable<Mailout>([
    { ...firstColumn, width: "minmax(220px, 3fr)", isPrimaryTextColor: true },
    {
      key: "sender",
      title: texts.sentBy,
      // Builds the name from first and last name when there is no full name.
      render: (row) => row.fullName || senderNameOf(row),
      sortFn: (a, b) => compareNames(senderNameOf(a), senderNameOf(b)),
      copyValueNormalizer: senderNameOf,
    },
    {
      key: "recipients",
      title: texts.count,
      align: "right",
      render: (row) => format.number(row.recipients.length),
      sortFn: (a, b) => a.recipients.length - b.recipients.length,
      // Copies the bare number, whereas the cell shows it formatted for the reader: 1200 is copied
      // as 1200, without a separator.
      copyValueNormalizer: (row) => row.recipients.length,
    },
    {
      key: "sentDate",
      title: texts.date,
      width: "190px",
      render: (row) => writeDate(row.sentDate),
      copyValueNormalizer: (row) => writeDate(row.sentDate),
      isMobileSummary: true,
    },
  ]);
  // Newest messages come first. Recipients carry no id in their record, so in their table the
  // position in the list serves as one.
  return (
    <>
      <DataTable
        aria-label={label}
        variant="embedded"
        columns={columns}
        data={mailouts}
        getRowId={({ id }) => id}
        initialSort={{ key: "sentDate", direction: "desc" }}
        isSearchable
        enableCopyTable
        onRowClick={setRead}
        rowMenu={(row) => [
          { label: texts.showContent, onClick: () => setRead(row) },
          { label: texts.showRecipients, onClick: () => setListed(row) },
        ]}
      />
      {read && <MailoutContent mailout={read} title={texts.contentTitle} onClose={() => setRead(undefined)} />}
      {listed && (
        <BaseModal
          isOpen
          size="xl"
          title={texts.recipientsTitle ?? listed.subject}
          onClose={() => setListed(undefined)}
        >
          <DataTable
            aria-label={texts.count}
            columns={sortable(recipientColumns)}
            data={recipients}
            getRowId={(_, index) => index}
            isSearchable
            enableCopyTable
          />
        </BaseModal>
      )}
    </>
  );
}
