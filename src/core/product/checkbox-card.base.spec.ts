import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { AppStateActions } from '../facade/app-state-actions.service';
import { MetadataEntry } from '../models/metadata.model';
import { CheckboxCardBase } from './checkbox-card.base';

@Component({ template: '' })
class CardComponent extends CheckboxCardBase {}

const JSON_LIST = '[{"name":"Protein","value":"7 g"}]';

test.each([
  ['a readable list', { 'nutritional-data': JSON_LIST }, 'nutritional-data'],
  ['quotes that are escaped', { 'nutritional-data': JSON_LIST.replaceAll('"', '\\"') }, 'nutritional-data'],
  ['the first entry alone', { 'nutritional-data': '{}', 'short-description': 'Mild' }, undefined],
  ['a description', { 'short-description': 'Mild', 'nutritional-data': JSON_LIST }, 'short-description'],
  ['a broken list', { 'nutritional-data': '[' }, undefined],
])('the information about an option: %s', (_, marks, key) => {
  TestBed.configureTestingModule({ providers: [{ provide: AppStateActions, useValue: {} }] });
  const fixture = TestBed.createComponent(CardComponent);
  const metadata = Object.entries(marks).map(([key, value]) => new MetadataEntry({ key, value }));
  fixture.componentRef.setInput('control', { value: { metadata } });
  expect(fixture.componentInstance.canShowInfoIcon()?.key).toBe(key);
});
