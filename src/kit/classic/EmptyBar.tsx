/*
 * Fills the place of an empty list with one centred thing: a router link styled as a button when
 * `link` is given, otherwise `content`, or a titled icon when that is missing too.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link, type To } from "react-router";
import { Button } from "../actions/Button";
import { Icon } from "../icons/Icon";

interface EmptyBarProps {
  /** Where the first item is made. */
  link?: To;
  buttonTitle?: ReactNode;
  /**
   * Ignored while `link` is set.
   */
  content?: ReactNode;
}

export function EmptyBar({ link, buttonTitle, content }: EmptyBarProps) {
  const { t } = useTranslation();
  return (
    <div className="tw:grid tw:place-items-center tw:px-4 tw:py-10 tw:text-center tw:text-ink-soft">
      {link ? (
        <Button as={Link} to={link} startIcon={<Icon name="plus" />}>
          {buttonTitle ?? t("create")}
        </Button>
      ) : (
        (content ?? <Icon name="empty-data" width={90} height={78} title={t("noData")} />)
      )}
    </div>
  );
}
