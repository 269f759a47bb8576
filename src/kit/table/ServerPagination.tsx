import type { ServerPaging } from "./data-table-props";
import { Pagination, type PageSize } from "./Pagination";

/** The pages of a list that the server pages and that is no table, such as a grid of cards. */
export function ServerPagination({ of, sizes }: { of: ServerPaging; sizes: readonly PageSize[] }) {
  return (
    <Pagination
      current={of.page}
      total={Math.ceil(of.total / of.pageSize)}
      rowCount={of.total}
      pageSize={of.pageSize}
      pageSizeOptions={sizes}
      onChange={of.onPageChange}
      onPageSizeChange={of.onPageSizeChange}
    />
  );
}
