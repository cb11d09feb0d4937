/*
 * Reads awkward CSV by hand-written example, then writes a table and reads it back.
 */
import { expect, test } from 'vitest';
import { parseCsv, toCsv, UTF8_BOM } from './csv';

// Among the cases are a byte order mark, blank rows, quotes in the middle of a field and a quote
// that is never closed.
test.each([
  [
    '\uFEFFname, town \r\n"Ada, Ltd",Cork\r\n\r\n,\r\n" Ben ",\r\n',
    [
      ['Ada, Ltd', 'Cork'],
      [' Ben ', ''],
    ],
  ],
  ['name\n"a""b"\nx"y,z"w', [['a"b'], ['xy,zw']]],
  ['name\n"open, to\r\nthe end', [['open, to\r\nthe end']]],
  ['name\n""""', [['"']]],
  ['name', []],
])('%j has the rows %j', (text, rows) => {
  const parsed = parseCsv(text);
  expect(parsed.headers[0]).toBe('name');
  expect(parsed.rows).toEqual(rows);
});

test('a file without a word has neither headers nor rows', () => {
  expect(parseCsv('\n \n,\n')).toEqual({ headers: [], rows: [] });
});

test('what is written is read back', () => {
  const rows = [
    ['1 High Street\nCork', ' 12" pipe ', 12.5, true, null],
    ['', '\r', -0, 1e21, undefined],
  ];
  const text = toCsv(['a', 'b, c', 'd', 'e', 'f'], rows);
  expect(text).toBe('a,"b, c",d,e,f\n"1 High Street\nCork"," 12"" pipe ",12.5,true,\n,"\r",0,1e+21,');
  // Types don't survive the trip: cells return as strings, null and undefined as "", and -0 as
  // "0".
  expect(parseCsv(UTF8_BOM + text)).toEqual({
    headers: ['a', 'b, c', 'd', 'e', 'f'],
    rows: rows.map((row) => row.map((cell) => String(cell ?? ''))),
  });
});
