import type { RowStream } from "@/kit/classic/tables/json-table/useLoadedRows";
import { buildApiAddress, type QueryParams } from "../api/address";
import { openJsonStream } from "../api/json-stream";

export interface ListDescriptor {
  url: string;
  param?: QueryParams;
  /** The elements that are rows, such as "data.mailouts.*". */
  node: string;
  /** The position in an element's path whose step the row receives as `_key`. */
  path?: number;
}

/** A list of the API as the `data` of a `JSONDatatable` of the type "url". */
export function streamedList<Row extends object>(list: ListDescriptor): RowStream<Row>;
export function streamedList({ url, param, node, path }: ListDescriptor): RowStream<object> {
  return {
    key: [buildApiAddress(url, param), node, path].join(" "),
    async read(onRow, signal) {
      const take = (row: unknown, at: (string | number)[]) => {
        if (typeof row === "object" && row) onRow(path === undefined ? row : { ...row, _key: at[path] });
      };
      await openJsonStream(url, { params: param, signal, nodes: { [node]: take } });
    },
  };
}
