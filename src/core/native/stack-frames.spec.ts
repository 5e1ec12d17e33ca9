/*
 * Checks that `stackFrames` reads both formats of lines, and gives "?" where a function has no
 * name.
 */
import { stackFrames } from './stack-frames';

test.each([
  ['    at Cache.get (https://localhost/main.js:10:5)', 'Cache.get', 'https://localhost/main.js', 10, 5],
  ['    at https://localhost/main.js:10:5', '?', 'https://localhost/main.js', 10, 5],
  ['get@capacitor://localhost/main.js:7:12', 'get', 'capacitor://localhost/main.js', 7, 12],
  ['@capacitor://localhost/main.js:7:12', '?', 'capacitor://localhost/main.js', 7, 12],
])('reads %s', (line, functionName, fileName, lineNumber, columnNumber) => {
  // The first and last lines have no row and column, so they must yield no frame.
  const frames = stackFrames(`TypeError: no basket\n${line}\n[native code]`);
  expect(frames).toEqual([{ functionName, fileName, lineNumber, columnNumber }]);
});
