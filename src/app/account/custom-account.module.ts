import { NgModule } from '@angular/core';
import { CognitoService } from '../../core/account/cognito.service';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { UtilService } from '../../core/util/util.service';
import { childRoutes } from '../shared/child-routes';
import { CustomAccountRoutes } from './custom-account.routes';

/** Everything about one's own account, under "/account". Its pages share services of their own with nobody else. */
@NgModule({ providers: [childRoutes(CustomAccountRoutes), CognitoService, NativeShellService, UtilService] })
export class CustomAccountModule {}
