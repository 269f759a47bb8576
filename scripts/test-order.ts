import { BaseSequencer, type TestSpecification } from "vitest/node";

/** A new machine knows no durations and goes by a file's size: the sweep would start late and end alone. */
export class SweepFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const isSweep = ({ moduleId }: TestSpecification) => Number(moduleId.endsWith("/tests/sweep.test.ts"));
    return (await super.sort(files)).toSorted((a, b) => isSweep(b) - isSweep(a));
  }
}
