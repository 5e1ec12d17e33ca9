export interface StackFrame {
  functionName: string;
  fileName: string;
  lineNumber: number;
  columnNumber: number;
}

/** Reads "at name (file:1:2)" of Android's web view and "name@file:1:2" of the iPhone's. */
export function stackFrames(stack = ''): StackFrame[] {
  return stack.split('\n').flatMap((line) => {
    const [, functionName, fileName, row, column] =
      /^(?:\s*at )?(?:(.*?)(?: \(|@))?(.*?):(\d+):(\d+)\)?$/.exec(line) ?? [];
    if (!fileName) return [];
    return [{ functionName: functionName || '?', fileName, lineNumber: Number(row), columnNumber: Number(column) }];
  });
}
