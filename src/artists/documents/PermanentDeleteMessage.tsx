import { Trans, useTranslation } from "react-i18next";

/** What is asked before a document is deleted for good, with the milder way out. */
export function PermanentDeleteMessage({ name }: { name: string }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents" });
  return (
    <>
      <p>
        <Trans
          t={t}
          i18nKey="deleteMessage"
          values={{ name }}
          components={{ name: <strong className="tw:wrap-anywhere" /> }}
        />
      </p>
      <p className="tw:mt-3">
        <Trans t={t} i18nKey="deleteNote" components={{ archive: <strong className="tw:text-accent" /> }} />
      </p>
    </>
  );
}
