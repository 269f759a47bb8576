/*
 * Turns a row count and a page size into the page count that the kit's page control expects. With
 * disablePageSize the control gets a single page as long as the whole list, and its onChange does
 * nothing. The component keeps no state: the page, the size and the switch belong to the owner,
 * who hears of changes through callbacks.
 */
import { useTranslation } from "react-i18next";
import { Pagination as PageControl } from "../../table/Pagination";
import { Toggle } from "../../inputs/Toggle";

interface PaginationProps {
  activePage: number;
  /**
   * Divides totalItemsCount, so it must be above zero. 23 rows at 10 a page give Math.ceil(2.3),
   * which is 3 pages.
   */
  itemsCountPerPage: number;
  totalItemsCount: number;
  onChange: (page: number) => void;
  pageSizeOptions?: readonly (number | { value: number })[];
  /**
   * Gets the size wrapped in an object, even when pageSizeOptions holds plain numbers.
   */
  onPageSizeChange?: (size: { value: number }) => void;
  /** Offers a switch between pages and all rows at once. */
  addDisplayAllData?: boolean;
  onChangeDisplayAllDataCheckbox?: (name: string, isOn: boolean) => void;
  /** All rows are shown at once. */
  disablePageSize?: boolean;
}

/** The older face of the page control, which counts rows instead of pages. */
export function Pagination(props: PaginationProps) {
  const { totalItemsCount, itemsCountPerPage, onPageSizeChange, disablePageSize = false } = props;
  const { t } = useTranslation();
  if (totalItemsCount <= 0) return null;
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-6 tw:gap-y-2">
      {props.addDisplayAllData && (
        <Toggle
          checked={disablePageSize}
          onText={t("displayAllData")}
          offText={t("displayAllData")}
          onChange={(_, isOn) => props.onChangeDisplayAllDataCheckbox?.("", isOn)}
        />
      )}
      <div className="tw:min-w-64 tw:flex-1">
        {disablePageSize ? (
          <PageControl current={1} total={1} pageSize={totalItemsCount} onChange={() => {}} />
        ) : (
          <PageControl
            current={props.activePage}
            total={Math.ceil(totalItemsCount / itemsCountPerPage)}
            onChange={props.onChange}
            pageSize={itemsCountPerPage}
            pageSizeOptions={props.pageSizeOptions?.map((size) => (typeof size === "number" ? size : size.value))}
            onPageSizeChange={onPageSizeChange && ((size) => onPageSizeChange({ value: Number(size) }))}
          />
        )}
      </div>
    </div>
  );
}
